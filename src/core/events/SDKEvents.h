#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/events/Subject.h"

enum class AppUpdateResult;
struct UnfulfilledPayment;
namespace QuorraKit::Network::API::Protocol {
class Profile;
}

// The notices of the services that the game stands on. Each says what has happened; `Data` fills it.

// ---- The player's account ----

// Somebody has logged in.
class LoginEvent : public Subject<LoginEvent> {};
// The account is in use on another device now, and this one is logged out.
class AccountLoginOtherDeviceEvent : public Subject<AccountLoginOtherDeviceEvent> {};

// The server has a first copy of the player's progress, or has sent the one that it has.
class ProfileCreatedEvent : public Subject<ProfileCreatedEvent> {};
class ProfileFetchedEvent : public Subject<ProfileFetchedEvent> {};
// The server's progress and the device's have gone different ways: the player has to choose.
class ProfileConflictEvent : public Subject<ProfileConflictEvent> {
public:
    std::shared_ptr<const QuorraKit::Network::API::Protocol::Profile> ServerProfile;
    ProfileConflictEvent& Data(decltype(ServerProfile) profile) {
        ServerProfile = std::move(profile);
        return *this;
    }
};
// The conflict is over; `server` tells whose progress it is now.
class ProfileResolvedEvent : public Subject<ProfileResolvedEvent> {
public:
    bool server = false;
    ProfileResolvedEvent& Data(bool isServers) {
        server = isServers;
        return *this;
    }
};
// Other progress has taken the place of what was on the device; `clear`: there was nothing to keep.
class ProfileReplacedEvent : public Subject<ProfileReplacedEvent> {
public:
    bool clear = false;
    ProfileReplacedEvent& Data(bool isClear) {
        clear = isClear;
        return *this;
    }
};

// The login through a social network has to be renewed: it is asked for, granted, or refused.
class ReauthFacebookAccessTokenPopEvent : public Subject<ReauthFacebookAccessTokenPopEvent> {};
class ReauthFacebookAccessTokenComfirmEvent : public Subject<ReauthFacebookAccessTokenComfirmEvent> {};
class ReauthFacebookAccessTokenSuccessEvent : public Subject<ReauthFacebookAccessTokenSuccessEvent> {};
class ReauthFacebookAccessTokenFailureEvent : public Subject<ReauthFacebookAccessTokenFailureEvent> {};
// The right to see the player's friends there has to be renewed, too.
class ReauthFacebookDataAccessPopEvent : public Subject<ReauthFacebookDataAccessPopEvent> {};
class ReauthFacebookDataAccessSuccessEvent : public Subject<ReauthFacebookDataAccessSuccessEvent> {};
class ReauthFacebookDataAccessFailureEvent : public Subject<ReauthFacebookDataAccessFailureEvent> {};

// ---- Versions and downloads ----

// The question about this program's age has begun, has an answer, or has failed.
class CheckUpdateEvent : public Subject<CheckUpdateEvent> {
public:
    enum Type {
        CHECK_UPDATE_EVENT_TYPE_START = 0,
        CHECK_UPDATE_EVENT_TYPE_FINISH = 1,
        CHECK_UPDATE_EVENT_TYPE_FAILURE = 2
    };
    Type checkUpdateEventType = CHECK_UPDATE_EVENT_TYPE_START;
    AppUpdateResult updateResult{};
    std::string errno_;
    CheckUpdateEvent& Data(Type type, AppUpdateResult result, std::string error) {
        checkUpdateEventType = type;
        updateResult = result;
        errno_ = std::move(error);
        return *this;
    }
};
// A file is on its way: `stage` says how far it is.
class DownloadFileEvent : public Subject<DownloadFileEvent> {
public:
    // Two of its stages.
    static constexpr const char *Finished = "finish", *DiskFull = "DiskFullException";

    std::string name, stage, data;
    int bytesDownloaded = 0;
    DownloadFileEvent& Data(std::string file, std::string newStage, std::string newData, int bytes) {
        name = std::move(file);
        stage = std::move(newStage);
        data = std::move(newData);
        bytesDownloaded = bytes;
        return *this;
    }
};
// There is no room left for what has to be written.
class DiskFullEvent : public Subject<DiskFullEvent> {};
// The check of the game's files begins, and nothing of an earlier one counts.
class AssetCheckClearEvent : public Subject<AssetCheckClearEvent> {};
// Another version of the program runs on this save than the last time.
class NativeVersionChanged : public Subject<NativeVersionChanged> {
public:
    std::string OldVersion, NewVersion;
    NativeVersionChanged& Data(std::string oldVersion, std::string newVersion) {
        OldVersion = std::move(oldVersion);
        NewVersion = std::move(newVersion);
        return *this;
    }
};
// The player has to answer something before a service can go on.
class ConfirmWindowEvent : public Subject<ConfirmWindowEvent> {
public:
    struct UIData {
        std::string DescString;
        std::function<void()> OKCallback;
        std::string OKButtonText;
        bool HasCancelButton = false;
        std::function<void()> CancelCallback;
        std::string CancelButtonText;
        bool HasCloseButton = true;
        bool HasOkButton = true;
    };
    UIData UiData;
    ConfirmWindowEvent& Data(UIData data) {
        UiData = std::move(data);
        return *this;
    }
};

// ---- The game's own server ----

// Its open line is up, is down, or has failed.
class SocketIOConnected : public Subject<SocketIOConnected> {};
class SocketIODisconnected : public Subject<SocketIODisconnected> {};
class SocketIOError : public Subject<SocketIOError> {};
// Values that the makers can change from afar have come.
class ConfigHubUpdatedEvent : public Subject<ConfigHubUpdatedEvent> {};

// ---- The store and advertising ----

// The store can be asked for prices now.
class IAPInitialized : public Subject<IAPInitialized> {};
// Something was paid for and has not been handed over yet.
class UnfulfilledPaymentPending : public Subject<UnfulfilledPaymentPending> {
public:
    std::shared_ptr<const UnfulfilledPayment> data;
    UnfulfilledPaymentPending& Data(decltype(data) payment) {
        data = std::move(payment);
        return *this;
    }
};
// An advertisement could not be fetched.
class AdsLoadFailEvent : public Subject<AdsLoadFailEvent> {};

// ---- Outside services ----

// The device's number with the service that counts installations has changed.
class AdjustIdUpdatedEvent : public Subject<AdjustIdUpdatedEvent> {};
// Messages can be sent to this device under this name.
class FirebaseInstanceIdReceived : public Subject<FirebaseInstanceIdReceived> {
public:
    std::string FirebaseInstanceId;
    FirebaseInstanceIdReceived& Data(std::string id) {
        FirebaseInstanceId = std::move(id);
        return *this;
    }
};
// The game was opened through a link, which may say where to go and what to show.
class DeepLinkEvent : public Subject<DeepLinkEvent> {
public:
    std::string route, title, content;
    std::map<std::string, std::string> rawData;
    DeepLinkEvent& Data(std::map<std::string, std::string> values);
};

// ---- Spare: the game does without these ----

// The resource server has answered, or hasn't.
class ConnectResServerSuccessEvent : public Subject<ConnectResServerSuccessEvent> {};
class ConnectResServerFailEvent : public Subject<ConnectResServerFailEvent> {
public:
    std::string Error;
    ConnectResServerFailEvent& Data(std::string error) {
        Error = std::move(error);
        return *this;
    }
};
// What the server tries out on this player has come, or hasn't.
class ABTestRequestFinishEvent : public Subject<ABTestRequestFinishEvent> {
public:
    bool success = false;
    ABTestRequestFinishEvent& Data(bool succeeded) {
        success = succeeded;
        return *this;
    }
};
// An advertisement was closed.
class AdsCloseEvent : public Subject<AdsCloseEvent> {};
// The player has spent something that advertising counts.
class AdsOnCurrencySpend : public Subject<AdsOnCurrencySpend> {
public:
    std::string name;
    int cut = 0;
    AdsOnCurrencySpend& Data(std::string currency, int spent);
};
