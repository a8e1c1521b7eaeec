#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "engine/objects/Ref.h"
#include "framework/Singleton.h"
#include "plugins/AnalyticsService.h"

namespace google::protobuf {
class Message;
}
namespace QuorraKit::Network::API::Protocol {
class BiEvent;
class BiEventCommon_ErrorEvent;
class BiEvent_Common;
class CSendEvents;
enum BiEventCommon_CommonGameEventType : int;
}  // namespace QuorraKit::Network::API::Protocol

// Which outside services hear of an event, beside the game's own server.
struct ThirdPartyTrackingConfig {
    std::string eventName;
    bool enableAdjust = true;
    bool enableFirebase = true;
    bool enableFacebook = false;
};

// The way of all analytics events to the game's server. They wait here, and on the disk, until the server has
// them, each once. Without a server nothing is kept, and before the player has agreed nothing is sent.
class BIManager : public Singleton<BIManager>, public Object {
public:
    using Message = google::protobuf::Message;
    using BiEvent = QuorraKit::Network::API::Protocol::BiEvent;
    using ErrorEvent = QuorraKit::Network::API::Protocol::BiEventCommon_ErrorEvent;
    using GameEventType = QuorraKit::Network::API::Protocol::BiEventCommon_CommonGameEventType;
    using Texts = std::map<std::string, std::string>;
    using Events = std::deque<std::shared_ptr<const BiEvent>>;
    static constexpr std::size_t MAX_QUEUE_SIZE = 4096;  // When nobody comes for long, the newest are kept.

    // Any thread may report something. What the player does goes through MirelBI.
    void SendEvent(const Message& message);
    // The same for a message that is encoded already. No outside service hears of it.
    void SendEvent(const std::string& payloadType, const std::string& payload);

    // ---- What any game could tell: BIManager.Events.cpp ----

    // One of the messages inside BiEventCommon.
    void SendCommonEvent(const Message& payload);
    // A login, a download, a save.
    void SendCommonGameEvent(GameEventType type, const std::vector<std::string>& params,
                             const Texts& extras = {});
    // An advertisement was shown, or why it was not: a CommonMonetizationAdEventType and its FailedReason.
    void SendCommonMonetizationAdEvent(int type, const std::string& placement, int reason,
                                       const std::vector<std::string>& params);
    // Errors come in crowds: ten in ten seconds are enough. What could say who the player is goes out of
    // them.
    void SendErrorEvent(ErrorEvent error);
    // Reports an error with those that have led to it, and the request that it happened in, if any.
    void SendException(const std::exception& error, const std::string& protocol = {});

    // ---- Other makers' services: BIManager.Services.cpp ----

    // The rule for an event, in whatever letter case and with or without underscores; none for other names.
    static const ThirdPartyTrackingConfig* GetThirdPartyTrackingConfig(std::string_view gameEvent);
    // Tells the outside services of an event, when there is a rule for it.
    void ThirdPartyTrack(const std::string& eventName, const AnalyticsService::Parameters& parameters = {});
    void onThirdPartyTracking(const std::string& gameEvent) { ThirdPartyTrack(gameEvent); }

    // ---- The road to the server, for the main thread ----

    // Begins with what was waiting when the game ended. From then on EventUpload carries it to the server.
    void Start();
    // Keeps what waits on the disk now, before something that the game may not survive.
    void LocalBackupImmediately();

    // ---- Spare: the game does without these ----

    // What waits now, oldest first.
    Events WaitingEvents() const;
    // What each event says of the player besides: his groups, and whatever a filler adds.
    void SetUserGroupDic(std::optional<Texts> groups) { userGroupDic_ = std::move(groups); }
    void SetCommonExtraFiller(std::function<void(Texts&)> filler) {
        if (filler) extraCommonFiller_ = std::move(filler);
    }

    // What a player did with a timed event; the action is a CommonOpsEventAction.
    void SendCommonOpsEvent(const std::string& type, const std::string& id, int action,
                            const std::vector<std::string>& params);
    // As above, with one of the places that every game has, a CommonMonetizationAdEventPlacement.
    void SendCommonMonetizationAdEvent(int type, int placement, int reason,
                                       const std::vector<std::string>& params);
    // An offer was seen, tapped or bought.
    void SendCommonMonetizationIAPEvent(int type, const std::string& placement, int reason,
                                        const std::string& productId, const std::string& transactionId,
                                        const std::vector<std::string>& params);
    void SendDebugEvent(const Texts& infos);

    // Gives an event its rule for other makers' services. False, and nothing changes, when it has one.
    static bool AddThirdPartyTrackingConfig(const std::string& gameEvent, ThirdPartyTrackingConfig config);
    // The player has paid `revenue` cents and so passed the threshold within his first days.
    void TrackIAPLTV(const std::string& eventName, std::uint64_t revenue, std::uint64_t threshold, int day);

private:
    friend class Singleton<BIManager>;
    friend class EventUpload;
    using Facts = QuorraKit::Network::API::Protocol::BiEvent_Common;
    using CSendEvents = QuorraKit::Network::API::Protocol::CSendEvents;

    // An event on its way. The facts are much longer than most events, so those of a batch share them.
    struct Report {
        std::shared_ptr<const BiEvent> event;
        std::shared_ptr<const Facts>
            facts;  // None before it is signed. What comes from the disk has its own.
        std::uint64_t sequence = 0;
    };
    using Reports = std::deque<std::shared_ptr<const Report>>;

    // Gives these facts to the first reports that have none yet, and a number of its own to each. Gives them
    // all.
    Reports Sign(std::size_t count, Facts facts);
    // What the server and the disk get, in full. For other threads: it takes longer than a frame may.
    static CSendEvents MessageOf(const Reports& reports);
    void Remove(const Reports& reports);
    bool IsEmpty() const;
    bool IsChanged() const { return isChanged_; }
    // For times when the next frame may never come.
    void BackUpEachEvent(bool each);
    void LoadFromLocal();

    bool MayReportError();
    void SendException(const std::exception& error, const std::string& protocol, int depth);
    // A rule may follow one of the game's own events, by the name of its type: "GameEventLaunchApp".
    void onSendEvent(const Message& message);
    static std::string KeyOf(std::string_view name);
    static std::map<std::string, ThirdPartyTrackingConfig>& Rules();  // By the keys of their events.

    // What any thread may touch; the lock also guards the count of errors.
    struct Queue {
        std::mutex lock;
        Reports reports;
    };
    const std::shared_ptr<Queue> queue_ = std::make_shared<Queue>();
    std::int64_t errorEventSlidingWindow_ = 0;
    int errorEventCountInWindow_ = 0;

    std::uint64_t sequence_ = 0;
    std::atomic<bool> isChanged_ = false;   // Since the last backup.
    std::atomic<std::thread::id> leaving_;  // The thread that backs up each event; none while the game runs.
    bool isStarted_ = false;
    std::optional<Texts> userGroupDic_;
    std::function<void(Texts&)> extraCommonFiller_;
};
