/*
 * Runs the open line to the server, with the requests and pushes that travel on it. Once a frame,
 * MoveLine hands the packets that came in to Hear, which sorts them: answers go into asked_,
 * pushes through HearPush into pushes_, and the opening and closing of the line to events and
 * reports. SendOverWebsocket puts an empty slot into asked_ under a new number, sends, and waits
 * until Hear has filled the slot or the time is up. The address carries the token, so a new token
 * needs a new line.
 */
#include <google/protobuf/message.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "config/ConfigurationController.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/NumberIn.h"
#include "engine/system/Http.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "network/SocketIoClient.h"
#include "network/account/AccountManager.h"
#include "network/formats/APIConfig.h"
#include "network/formats/ServerMessage.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

using Type = SocketPacket::Type;

constexpr float secondsBetweenCalls = 10;

template <class Event>
void Tell(BiEventCommon::CommonGameEventType type) {
    EventManager::Instance().Trigger<Event>().Trigger();
    BIManager::Instance().SendCommonGameEvent(type, {});
}

// ParseFromString tells of bad bytes by returning false, which becomes an exception here. HearPush
// catches it and drops the push; for an answer, Pack catches it and fails the question.
void Read(const SocketPacket& packet, bool isPacked, const std::string& secret,
          google::protobuf::Message& message) {
    if (!message.ParseFromString(ServerMessage{packet.FirstAttachment(), isPacked}.Open(secret)))
        throw std::runtime_error("the server's message can't be read");
}

// Text without a readable number must not pass for a code, so it throws, and the question fails
// through Pack.
int ReadCode(const std::string& text) {
    if (const auto code = NumberIn<int>(text)) return *code;
    throw std::runtime_error("the server's answer has no code");
}

// What the server should know of whoever calls it.
std::string AddressOf(const std::string& server) {
    // EIO=4 names the revision of the Engine.IO protocol, and transport=websocket skips the long
    // polling with which Socket.IO clients usually begin.
    std::string address = server + "/socket.io/?EIO=4&transport=websocket";
    // Only the values are escaped, so a name must already be fit for a query.
    const auto add = [&](std::string_view name, const std::string& value) {
        address.append("&").append(name).append("=").append(Http::Escape(value));
    };
    add(ServerHeader::token, AccountManager::Instance().token);
    for (const auto& [name, value] : DeviceHelper::Introduction()) add(name, value);
    add("x-encrypted", "true");
    add("User-Agent", DeviceHelper::GetUserAgent());
    return address;
}

}  // namespace

// ---- The line ----

bool APIManager::WebsocketConnted() const { return line_ && line_->IsConnected(); }

void APIManager::InitWebsocket() {
    const auto& settings = ConfigurationController::Instance();
    // A line that exists but isn't connected doesn't stop this: the new one takes its place.
    if (!settings.Socket_IO_Enabled || !CanReachServer() || !HasLogin() || WebsocketConnted()) return;
    line_ = std::make_shared<SocketIoClient>(AddressOf(settings.APIServerURL()));
}

// line_ is emptied first. Otherwise InitWebsocket would find a connected line and return without
// opening a new one.
void APIManager::CloseWebsocket() {
    if (!WebsocketConnted()) return;
    line_.reset();
    OnLineClosed("for a new token");
    InitWebsocket();
}

// A line that ends by itself is opened again only after a while. A server that takes each call and hangs up
// would otherwise be called without end.
void APIManager::MoveLine() {
    // This copy keeps the client alive while its packets are heard, for a listener may call
    // CloseWebsocket on the way. From then on `line` differs from line_, and what is left of the
    // old line's packets is dropped.
    if (const auto line = line_)
        for (const SocketPacket& packet : line->Move())
            if (line == line_) Hear(packet);
    if (!ConfigurationController::Instance().Socket_IO_Enabled || WebsocketConnted()) return;
    // Time counts only while no line is connected. A line that is still being opened counts as
    // none, so it is replaced too once the ten seconds are over.
    sinceLastCall_ += Clock::FrameTime();
    if (sinceLastCall_ <= secondsBetweenCalls) return;
    sinceLastCall_ = 0;
    InitWebsocket();
}

void APIManager::Hear(const SocketPacket& packet) {
    switch (packet.type) {
        case Type::Connect:
            DebugUtil::Log("SocketIO Connect");
            isLineRefused_ = false;
            return Tell<SocketIOConnected>(BiEventCommon::COMMON_GAME_EVENT_TYPE_SOCKET_IO_CONNECTED);
        case Type::Disconnect:
            return OnLineClosed(packet.Text(0));
        case Type::Refusal:
            return OnLineRefused(packet.Text(0));
        case Type::Acknowledgement: {
            // Numbers start at 1, so an acknowledgement without a number looks for 0 and finds
            // nobody. One that comes after its request has timed out finds nobody either.
            const auto asked = asked_.find(packet.number.value_or(0));
            if (asked != asked_.end()) *asked->second = packet;
            return;
        }
        default:
            break;
    }
    const std::string event = packet.Text(0);
    if (event == "/push") HearPush(packet);
    if (event == "/debug") DebugUtil::Log("websocket debug: {0}", packet.Text(1));
    if (event == "/error") DebugUtil::LogWarning("websocket error: {0}", packet.Text(1));
}

// While the server is away, every call fails alike. The makers hear of the first one only, or reports that
// say something would have to give way.
void APIManager::OnLineRefused(const std::string& reason) {
    DebugUtil::LogWarning("SocketIO Error: {0}", reason);
    EventManager::Instance().Trigger<SocketIOError>().Trigger();
    // The first refusal reads false here and goes on to the report; the second reads true and
    // stops. A Connect packet sets the flag back.
    if (std::exchange(isLineRefused_, true)) return;
    BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_SOCKET_IO_ERROR, {});
}

// Serves a Disconnect packet as well as CloseWebsocket. It leaves line_ alone, so after such a
// packet the old client stays until InitWebsocket replaces it.
void APIManager::OnLineClosed(const std::string& reason) {
    DebugUtil::Log("SocketIO Disconnect: {0}", reason);
    Tell<SocketIODisconnected>(BiEventCommon::COMMON_GAME_EVENT_TYPE_SOCKET_IO_DISCONNECTED);
}

// ---- Pushes ----

void APIManager::HearPush(const SocketPacket& packet) {
    const std::string name = packet.Text(1);
    const auto found = listeners_.find(name);
    if (found == listeners_.end()) return DebugUtil::LogWarning("websocket push {0} no callbacks", name);
    const std::shared_ptr<Message> message(found->second.message->New());
    try {
        Read(packet, false, ConfigurationController::Instance().APIServerSecret(), *message);
    } catch (const std::exception& error) {
        return DebugUtil::LogWarning("websocket push {0}: {1}", name, error.what());
    }
    // The callback is copied and the message shared, so this push still reaches its listener if
    // another one takes over the name before RunNext gets here.
    pushes_.push_back({name, [pushed = found->second.pushed, message] { pushed(*message); }});
}

// ---- Requests ----

Routine APIManager::SendOverWebsocket(std::shared_ptr<Question> question) {
    const auto& settings = ConfigurationController::Instance();
    const auto sent = std::make_shared<ServerMessage>();
    co_await Seal(question, sent);
    if (question->isOver) co_return;

    // The slot has to be in asked_ before an answer can come, since Hear drops answers whose
    // number it doesn't find.
    const int number = ++lastNumber_;
    const auto packet = asked_[number] = std::make_shared<std::optional<SocketPacket>>();
    question->token = AccountManager::Instance().token;
    // The line may have gone while the request was sealed. Then nothing is sent, and the question
    // ends with the timeout below.
    if (line_)
        line_->Send({.number = number,
                     .arguments = {question->name, SocketPacket::Attachment{sent->body}, sent->isPacked}});
    // The longer time wins: a route's 30 seconds against a general 10 give 30.
    const double end = Clock::GameTime() + std::max(question->route->timeout, settings.APIServerTimeout());
    co_await Until([packet, end] { return *packet || Clock::GameTime() >= end; });
    asked_.erase(number);
    if (!*packet) co_return Fail(*question, HTTP_TIMEOUT_ERROR, "websocket timeout");

    const auto code = std::make_shared<int>();
    // The message is read whatever the code says, since Refuse hands it on too. If this throws,
    // `code` is still 0, so isOver must be checked before the code is used.
    co_await Pack(question, [question, packet, code, secret = settings.APIServerSecret()] {
        Read(**packet, (*packet)->IsSet(3), secret, *question->answer);
        *code = ReadCode((*packet)->Text(0));
    });
    if (question->isOver) co_return;
    if (*code == SUCCESS) co_return Succeed(*question);
    Refuse(*question, ErrorCode(*code), (*packet)->Text(1));
}
