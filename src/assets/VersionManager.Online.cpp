/*
 * Settles whether the game talks to its servers, and whether this program is too old for them. A
 * version check races the server's answer against a timer: the caller hears whichever comes first,
 * while the answer still updates versionStatus_ and the stored wait for the next check. Going
 * offline sets OfflineMode and, where a server is named, starts one watching routine that clears
 * it again: once there is a network or, for a player who chose to be offline, once a version file
 * has been fetched and taken over.
 */
#include "assets/VersionManager.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "config/ConfigurationController.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/system/Http.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "protocol/ProtocolText.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "util/DebugUtil.h"

// What takes a server. Without one in the settings the game is offline for good, and nobody is asked.

namespace {

using namespace QuorraKit::Network::API::Protocol;

constexpr double checkAppVersionCD = 86400;
constexpr const char* waitTimeKey = "CheckAppVersionWaitTime";

// The oldest program that the server still serves, and whether older ones must be updated. It may write the
// number as a text, the switch as a word, and what holds it as a text.
struct Switch {
    bool google = false;
    FIELDS(Switch, google)
};
struct Word {
    std::string google;
    FIELDS(Word, google)
};
template <class Force>
struct MinimumVersion {
    int google = 0;
    Force force;
    FIELDS(MinimumVersion, google, force)
};

// Whatever can't be read keeps its first value: a faulty answer never keeps anybody from playing.
template <class Force>
MinimumVersion<Force> ReadLeniently(const std::string& json) {
    std::vector<JsonFault> faults;
    try {
        return Json::Read<MinimumVersion<Force>>(json, {.faults = &faults, .textIsNumber = true});
    } catch (const JsonError&) {
        return {};
    }
}

bool IsForced(const std::string& json) {
    // A force that is itself JSON in a text is wrapped and read again: the text {"google":"True"}
    // becomes {"force":{"google":"True"}}. An empty text leaves the answer as it stands.
    const std::string text = ReadLeniently<std::string>(json).force;
    const std::string force = text.empty() ? json : "{\"force\":" + text + "}";
    std::string word = ReadLeniently<Word>(force).force.google;
    // tolower must not get a negative char, hence the unsigned parameter.
    std::ranges::transform(word, word.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return word == "true" || ReadLeniently<Switch>(force).force.google;
}

void Report(BiEventCommon::CommonGameEventType type, const std::vector<std::string>& params = {}) {
    BIManager::Instance().SendCommonGameEvent(type, params);
}

using Listener = std::function<void(AppUpdateResult)>;

// Hears only the first answer.
Listener Once(Listener listener) {
    // Copying a std::function copies its lambda, so the listener sits behind a shared pointer: the
    // server's answer and the timer hold copies of their own, yet empty the same one.
    const auto waiting = std::make_shared<Listener>(std::move(listener));
    return [waiting](AppUpdateResult result) {
        // Emptied before the call, so that a listener that leads back here isn't heard twice.
        if (const Listener first = std::exchange(*waiting, {})) first(result);
    };
}

}  // namespace

// ---- The server's version file ----

bool VersionManager::HasResServer() { return !ConfigurationController::Instance().ResServerURL().empty(); }

void VersionManager::RequestVersionFile(const std::string& address,
                                        std::function<void(const Response&)> callback) {
    const auto answered = [callback](const Http::Answer& answer) {
        // Status 0 marks a request that didn't finish; TakeRemoteVersionFile tells it from a
        // server's refusal.
        callback({answer.state == Http::State::Finished ? answer.status : 0, answer.body});
    };
    Http::Send({.url = address, .connectTimeout = 5, .timeout = 10}, Bound(this, answered));
}

// ---- This program's age ----

bool VersionManager::IsAppVersionKnown() const {
    return OfflineMode ||
           (lastCheckAppVersionTime_ > 0 && Clock::GameTime() - lastCheckAppVersionTime_ < checkAppVersionCD);
}

void VersionManager::CheckAppVersion(std::function<void(AppUpdateResult)> callback, float waitTime) {
    if (IsAppVersionKnown()) return callback(versionStatus_);
    const Listener listener = Once(std::move(callback));
    AskForAppVersion(listener, waitTime);
    // This wait was stored by an earlier answer, not by this call: after Force it is the waitTime
    // given then, otherwise 0, so that the caller isn't held up.
    Start(AnswerLater(float(Preferences::GetFloat(waitTimeKey)), listener));
}

Routine VersionManager::AnswerLater(float seconds, std::function<void(AppUpdateResult)> callback) {
    co_await RealSeconds(seconds);
    callback(versionStatus_);
}

void VersionManager::AskForAppVersion(std::function<void(AppUpdateResult)> callback,
                                      std::optional<float> waitTime) {
    DebugUtil::Log("Start CheckAppVersion");
    // Noted when asking, not when answered: later calls within the day get versionStatus_ at once,
    // even while the answer is under way or after it failed.
    lastCheckAppVersionTime_ = Clock::GameTime();
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_CHECK_UPDATE_START);

    const auto answered = [=, this](const SGetConfig& answer) {
        callback(TakeAppVersion(answer.config().json(), waitTime));
    };
    const auto failed = [=, this](ErrorCode code, const std::string& reason, const SGetConfig*) {
        DebugUtil::Log("check version get config failed with errno = {0} errmsg = {1}", ValueText(code),
                       reason);
        // A failure counts as Newest and lets the player in. The stored wait isn't touched, so a
        // program that had to be updated still waits next time.
        versionStatus_ = AppUpdateResult::Newest;
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_CHECK_UPDATE_FAILURE, {ValueText(code), reason});
        callback(versionStatus_);
    };
    CGetConfig request;
    request.set_route("minSupportAppVer");
    APIManager::Instance().Send<CGetConfig, SGetConfig>(request, Bound(this, answered), Bound(this, failed));
}

AppUpdateResult VersionManager::TakeAppVersion(const std::string& json, std::optional<float> waitTime) {
    const int local = QuorraNativeBridge::AndroidVersionCode();
    const int remote = ReadLeniently<Switch>(json).google;
    DebugUtil::Log("localVersionCode : {0}   remoteVersionCode : {1}", local, remote);
    // With a local code of 120, a remote 120 gives Newest, and 130 gives Force or Suggested. A
    // number that can't be read is 0 and so demands nothing of a local code from 0 up.
    versionStatus_ = local >= remote  ? AppUpdateResult::Newest
                     : IsForced(json) ? AppUpdateResult::Force
                                      : AppUpdateResult::Suggested;
    const bool isForced = versionStatus_ == AppUpdateResult::Force;
    if (waitTime) Preferences::SetFloat(waitTimeKey, isForced ? *waitTime : 0);
    EventManager::Instance()
        .Trigger<CheckUpdateEvent>()
        .Data(CheckUpdateEvent::CHECK_UPDATE_EVENT_TYPE_FINISH, versionStatus_, "")
        .Trigger();
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_CHECK_UPDATE_SUCCESS,
           {std::string(AppUpdateResultNames[int(versionStatus_)])});
    return versionStatus_;
}

// ---- Without the servers ----

void VersionManager::StartOfflineMode(bool isChosen) {
    OfflineMode = true;
    // A later call without a choice doesn't take an earlier one back. The first flag falls when
    // the server answers, while the second outlasts that and falls in EndOfflineMode.
    isOfflineChosen_ |= isChosen;
    isOldContentChosen_ |= isChosen;
    if (HasResServer() && !endOfOfflineMode_.IsRunning()) endOfOfflineMode_ = Start(ShouldQuiteOffline());
}

// A network is no proof of the server. Who has been told once that it is silent isn't bothered again before
// it speaks.
Routine VersionManager::ShouldQuiteOffline() {
    // A choice made during these waits leads on into the loop that asks the server.
    if (!isOfflineChosen_) co_await RealSeconds(10);
    while (!isOfflineChosen_ && !APIManager::Instance().HasNetwork()) co_await RealSeconds(1);
    while (isOfflineChosen_) {
        co_await RealSeconds(60);
        const std::string address = RemoteVersionFileAddress();
        // Shared, because EndOfflineMode may stop this routine while the request is still out.
        const auto answer = std::make_shared<std::optional<Response>>();
        RequestVersionFile(address, [answer](const Response& response) { *answer = response; });
        co_await Until([answer] { return answer->has_value(); });
        // IsGood comes first: for a failed request TakeRemoteVersionFile would put the built-in
        // file in the place of the server's.
        if ((*answer)->IsGood() && TakeRemoteVersionFile(address, **answer)) isOfflineChosen_ = false;
    }
    OfflineMode = false;
}

void VersionManager::EndOfflineMode() {
    // A routine left running could end a later offline phase too early.
    endOfOfflineMode_.Stop();
    isOfflineChosen_ = isOldContentChosen_ = false;
    OfflineMode = !HasResServer();
}
