#pragma once

#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Singleton.h"

namespace google::protobuf {
class Message;
}
namespace QuorraKit::Network::API::Protocol {
class BiEvent;
}

// Which outside services hear of a milestone, beside the game's own server.
struct ThirdPartyTrackingConfig {
    std::string eventName;
    bool enableAdjust = true;
    bool enableFirebase = true;
    bool enableFacebook = false;
};

// The way of all analytics events to the game's server. They wait here until they are fetched; when nobody
// comes for long, only the newest are kept.
class BIManager : public Singleton<BIManager> {
public:
    using BiEvent = QuorraKit::Network::API::Protocol::BiEvent;
    static constexpr std::size_t MAX_QUEUE_SIZE = 4096;

    // Any thread may report something.
    void SendEvent(const google::protobuf::Message& message);
    // Reports something that any game could: a login, a download, a save. The type is a CommonGameEventType.
    void SendCommonGameEvent(int type, const std::vector<std::string>& params);
    // Reports an error, and the request that it happened in, if any.
    void SendException(const std::exception& error, int depth, const std::string& protocol);
    // What waits now, oldest first.
    std::deque<std::shared_ptr<const BiEvent>> WaitingEvents() const;

    // The rule for a milestone, in whatever letter case and with or without underscores; none for other
    // names.
    static const ThirdPartyTrackingConfig* GetThirdPartyTrackingConfig(std::string_view gameEvent);
    // Tells the outside services of a milestone, when there is a rule for it.
    void onThirdPartyTracking(std::string_view gameEvent);

private:
    friend class Singleton<BIManager>;

    mutable std::mutex queueLock_;
    std::deque<std::shared_ptr<const BiEvent>> eventQueue_;
};
