#include "network/BIManager.h"

#include <cctype>
#include <map>

#include "engine/system/Pending.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"

namespace {

constexpr const char* milestones[] = {"RV_DIDREWARD_STAGE_1",
                                      "RV_DIDREWARD_STAGE_2",
                                      "RV_DIDREWARD_STAGE_3",
                                      "RV_DIDREWARD_STAGE_4",
                                      "GAME_EVENT_PASS_LV10",
                                      "GAME_EVENT_PASS_LV30",
                                      "GAME_EVENT_PASS_LV50",
                                      "GAME_EVENT_PASS_LV70",
                                      "GAME_EVENT_PASS_LV100",
                                      "GAME_EVENT_PASS_LV120",
                                      "GAME_EVENT_PASS_LV150",
                                      "GAME_EVENT_PASS_LV200",
                                      "GAME_EVENT_PASS_LV300",
                                      "heart_beat",
                                      "social_login",
                                      "purchase",
                                      "marketing_purchase_probability_most_likely"};

std::string KeyOf(std::string_view name) {
    std::string key;
    for (const char letter : name)
        if (letter != '_') key += char(std::tolower(letter));
    return key;
}

}  // namespace

void BIManager::SendEvent(const google::protobuf::Message& message) {
    const auto event = std::make_shared<BiEvent>();
    event->set_payload_type(message.GetDescriptor()->name());
    event->set_payload(message.SerializeAsString());

    bool isFull = false;
    {
        std::lock_guard lock(queueLock_);
        eventQueue_.push_back(event);
        for (; eventQueue_.size() > MAX_QUEUE_SIZE; isFull = true) eventQueue_.pop_front();
    }
    if (isFull) DebugUtil::LogWarning("local bi queue full, removing old events");
    Pending("BIManager::Update");
}

void BIManager::SendCommonGameEvent(int type, const std::vector<std::string>& params) {
    using QuorraKit::Network::API::Protocol::BiEventCommon;
    BiEventCommon event;
    auto& gameEvent = *event.mutable_common_game_event();
    gameEvent.set_common_game_event_type(static_cast<BiEventCommon::CommonGameEventType>(type));
    gameEvent.mutable_params()->Assign(params.begin(), params.end());
    SendEvent(event);
}

void BIManager::SendException(const std::exception&, int, const std::string&) {
    Pending("BIManager::SendException");
}

std::deque<std::shared_ptr<const BIManager::BiEvent>> BIManager::WaitingEvents() const {
    std::lock_guard lock(queueLock_);
    return eventQueue_;
}

const ThirdPartyTrackingConfig* BIManager::GetThirdPartyTrackingConfig(std::string_view gameEvent) {
    static const auto rules = [] {
        std::map<std::string, ThirdPartyTrackingConfig> rules;
        for (const char* name : milestones) rules[KeyOf(name)].eventName = name;
        return rules;
    }();
    const auto found = rules.find(KeyOf(gameEvent));
    return found == rules.end() ? nullptr : &found->second;
}

void BIManager::onThirdPartyTracking(std::string_view gameEvent) {
    if (GetThirdPartyTrackingConfig(gameEvent)) Pending("BIManager::ThirdPartyTrack");
}
