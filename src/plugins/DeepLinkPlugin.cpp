#include "plugins/DeepLinkPlugin.h"

#include <map>
#include <string>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "core/timers/TimeScheduler.h"
#include "engine/system/Program.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

void Open(const std::string& address) {
    const std::string query = DeepLinkPlugin::Activate(address);
    using QuorraKit::Network::API::Protocol::BiEventCommon;
    if (!query.empty())
        BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_DEEP_LINK,
                                                  {address, query});
}

}  // namespace

// Those who want to know of the link are there in the next frame.
void DeepLinkPlugin::Init() {
    const std::string& address = Program::Started().link;
    if (!address.empty()) TimeScheduler::NextFrame([address] { Open(address); });
    Program::LinkOpened().Add(Open);
}

// Whoever reads the log could use a coupon that stands there, so it only tells that there was a link.
std::string DeepLinkPlugin::Activate(const std::string& link) {
    const std::string address = link.substr(0, link.find('#'));  // Behind it others add marks of their own.
    const std::size_t mark = address.find('?');
    const std::string query = mark == address.npos ? "" : address.substr(mark + 1);
    DebugUtil::Log("a link has opened the game");
    if (query.empty()) return query;
    std::map<std::string, std::string> values;
    for (const auto& [name, value] : Utils::ParseQueryString(query)) values[name] = value;
    EventManager::Instance().Trigger<DeepLinkEvent>().Data(std::move(values)).Trigger();
    return query;
}
