/*
 * Starts the analytics service after consent and keeps it and the game's server informed. The
 * service's callbacks only record state, such as readiness or a new token, or pass news on. Frame
 * acts on that state: it reports a changed player id to the service and sends the token once login
 * and network are there. A failed sending sets the flag again after a pause, so Frame is the one
 * place from which tokens are sent.
 */
#include "plugins/CrashlyticsInit.h"

#include <utility>

#include "config/segmentation/ChangeableConfig.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "plugins/AnalyticsService.h"
#include "plugins/DeepLinkPlugin.h"
#include "plugins/SDK.h"
#include "protocol/account.pb.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

void CrashlyticsInit::Begin(AnalyticsService& service, Callback<> ready) {
    // Both members must be set before the consent is awaited, as StartService and OnStarted use
    // them.
    service_ = &service;
    ready_ = std::move(ready);
    SDK::AfterConsent(Bound(this, &CrashlyticsInit::StartService));
}

void CrashlyticsInit::StartService() {
    const auto log = [](const std::string& message) {
        DebugUtil::Log("Firebase Received a new message: {0}", message);
    };
    service_->Start({.started = Bound(this, &CrashlyticsInit::OnStarted),
                     .token = Bound(this, &CrashlyticsInit::OnTokenReceived),
                     .message = log,
                     .link = DeepLinkPlugin::Activate});
}

void CrashlyticsInit::OnStarted(const std::string& problem) {
    // After a problem isReady_ stays false, so `ready_` isn't called and Frame does nothing.
    if (!problem.empty())
        return DebugUtil::LogError("Could not resolve all Firebase dependencies: {0}", problem);
    isReady_ = true;
    ready_();
    ChangeableConfig::Instance().FetchDataAsync(false);
}

void CrashlyticsInit::Frame() {
    const auto saved = isReady_ ? StorageManager::Instance().GetStorage<StorageCommon>() : nullptr;
    if (!saved) return;
    // 0 means no player yet. Comparing with the last id told makes this one call per change
    // instead of one per frame.
    if (saved->PlayerId != 0 && saved->PlayerId != userId_) {
        userId_ = saved->PlayerId;
        service_->SetUserId(std::to_string(userId_));
    }
    const APIManager& server = APIManager::Instance();
    // The flag stays set until all conditions hold, so a token that comes before the login is sent
    // later.
    if (tokenUpdated_ && server.HasLogin() && server.HasNetwork()) BindToken(saved->FirebaseInstanceId);
}

// ---- Pushes ----

void CrashlyticsInit::OnTokenReceived(const std::string& token) {
    EventManager::Instance().Trigger<FirebaseInstanceIdReceived>().Data(token).Trigger();
    BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_FIREBASE_ID_UPDATED,
                                              {token});
    if (const auto saved = StorageManager::Instance().GetStorage<StorageCommon>())
        saved->FirebaseInstanceId = token;
    // Only marks the token as unsent; Frame reads it from the storage, so the newest one is sent.
    tokenUpdated_ = true;
}

void CrashlyticsInit::BindToken(const std::string& token) {
    // Cleared before the sending, or Frame would send again in every frame until the answer came.
    // A token that arrives meanwhile sets it anew.
    tokenUpdated_ = false;
    const auto bound = [](const SBindFirebase&) { DebugUtil::Log("new firebase token sent to server"); };
    const auto failed = [this](ErrorCode, const std::string&, const SBindFirebase*) {
        DebugUtil::LogWarning("new firebase token sent to server failed, retrying");
        Start(BindAgain());
    };
    CBindFirebase request;
    request.set_firebase_instance_id(token);
    APIManager::Instance().Send<CBindFirebase, SBindFirebase>(request, bound, Bound(this, failed));
}

Routine CrashlyticsInit::BindAgain() {
    co_await RealSeconds(10);
    // Doesn't send by itself: Frame checks login and network again and takes the token that is
    // stored by then.
    tokenUpdated_ = true;
}
