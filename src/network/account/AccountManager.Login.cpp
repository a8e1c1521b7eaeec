/*
 * Chooses how the player gets in, sends one login request at a time, and carries the answer into
 * tokens, storage and events. The public Login picks the way; Relogin and LoginWithDeviceId fill a
 * CLogin with their own proof and hand it to the private Login, which adds the device's details
 * and sends it. loginStatus is the lock: it stays at LOGIN_LOCKING while a request is out.
 * attempt_ tells a late answer from the current one. A good answer passes through OnLoginSuccess
 * before GetOrCreateProfile takes over the callback.
 */
#include <utility>

#include "config/ConfigurationController.h"
#include "config/segmentation/ChangeableConfig.h"
#include "config/segmentation/ConfigHubManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "network/account/AppleLoginManager.h"
#include "network/account/FacebookManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "protocol/ProtocolText.h"
#include "protocol/account.pb.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"
#include "util/SystemInfomation.h"
#include "util/formats/Sha1.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

void Report(BiEventCommon::CommonGameEventType type, const std::vector<std::string>& params = {}) {
    BIManager::Instance().SendCommonGameEvent(type, params);
}

}  // namespace

void AccountManager::Login(Callback<bool> callback, Callback<> cancelled) {
    loginCalled_ = true;
    DebugUtil::Log("login status = {0}", LoginStatusNames[int(loginStatus)]);
    if (HasLogin()) {
        // A refused sign-in goes before an open choice: if both are there, this call deals with
        // the sign-in alone.
        if (FacebookManager::Instance().IsSignInRefused())
            ReauthFacebook(std::move(callback));
        else if (StorageManager::Instance().IsChoiceOpen())
            StorageManager::Instance().GetOrCreateProfile(std::move(callback));
        else
            callback(true);
        return ConfigHubManager::Instance().OnLoginSuccess();
    }
    // A refresh token beats a bound account, because it renews the login without asking the player
    // anything. The device itself comes last, when nothing else is known.
    if (!refreshToken_.empty()) return Relogin(std::move(callback));
    if (HasBindFacebook()) return LoginWithFacebook(std::move(callback), std::move(cancelled));
    if (HasBindApple()) return LoginWithApple(std::move(callback), std::move(cancelled));
    LoginWithDeviceId(std::move(callback));
}

void AccountManager::LoginForPlay(Callback<bool> callback) {
    // Set at once, and not just by the Login that may follow later: LoginAgain does nothing
    // without it.
    loginCalled_ = true;
    if (IsSettling())
        Start(LoginSoon(std::move(callback)));
    else
        Login(std::move(callback));
}

bool AccountManager::IsAskingPlayer() const {
    return FacebookManager::Instance().IsAsking() || AppleLoginManager::Instance().IsAsking();
}

// Whether the server is still to say how the player stands: after the start, and while a login is renewed.
bool AccountManager::IsSettling() const {
    // TOKEN_EXPIRED counts as settling because Frame answers it with a Relogin of its own, which
    // then shows as LOGIN_LOCKING. One condition that holds is enough to keep LoginSoon waiting.
    return isGreeting_ || loginStatus == LoginStatus::LOGIN_LOCKING ||
           loginStatus == LoginStatus::TOKEN_EXPIRED || StorageManager::Instance().syncLock;
}

Routine AccountManager::LoginSoon(Callback<bool> callback) {
    // However the waiting ends, Login looks at the status afresh: LOGIN takes the short way,
    // LOGOUT leads to a new request.
    co_await While([this] { return IsSettling(); });
    Login(std::move(callback));
}

void AccountManager::Relogin(Callback<bool> callback) {
    CLogin request;
    request.set_refresh_token(refreshToken_);
    // The CLogin in first place selects the private overload; the public one takes two callbacks.
    Login(std::move(request), std::move(callback));
}

// Nobody but the game can make the checksum: it takes the secret that it shares with the server.
void AccountManager::LoginWithDeviceId(Callback<bool> callback) {
    const std::string& secret = ConfigurationController::Instance().APIServerSecret();
    CLogin request;
    // The id comes first and the secret follows with nothing between them. DescribeDevice sends
    // the same id in the request, so both must come from DeviceHelper.
    request.set_checksum(Sha1::HashEx(DeviceHelper::GetDeviceId() + secret));
    request.set_old_device_id(QuorraNativeBridge::getDeivceId());
    Login(std::move(request), std::move(callback));
}

void AccountManager::Login(CLogin request, Callback<bool> callback) {
    // A second login during the first is answered false and sends nothing. It returns before
    // attempt_ is raised, so the one under way still counts.
    if (loginStatus == LoginStatus::LOGIN_LOCKING) {
        DebugUtil::Log("LOGIN_LOCKING");
        return callback(false);
    }
    loginStatus = LoginStatus::LOGIN_LOCKING;
    // Clear raises the number too. If attempt 5 is out and Clear makes it 6, the answer to 5 finds
    // that 5 isn't 6 and leaves the status and the tokens alone.
    const int attempt = ++attempt_;
    DescribeDevice(request);
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_LOGIN_START);

    // Both lambdas hold copies of the callback and the number, since they may run after this
    // function has returned.
    const auto failed = [=, this](ErrorCode code, const std::string& reason, const SLogin*) {
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_LOGIN_FAILURE, {ValueText(code), reason});
        DebugUtil::LogWarning("login failed errno = {0} errmsg = {1}", ValueText(code), reason);
        // This mark is set even by an outdated attempt. It makes the next FacebookManager::Login
        // go through ReauthFacebookToken.
        if (code == FACEBOOK_AUTH_EXPIRE_ERROR) FacebookManager::Instance().RefuseSignIn();
        // Only the current attempt may release the lock, or an old failure would open it under a
        // newer request.
        if (attempt == attempt_) loginStatus = LoginStatus::LOGOUT;
        callback(false);
    };
    const auto answered = [=, this](const SLogin& answer) {
        // An answer with no token, or with player number 0, takes the way of a failure, so that
        // the lock is released and the caller still hears false.
        if (answer.token().empty() || !answer.player_id())
            return failed(UNKNOWN_ERROR, "the answer lets nobody in", nullptr);
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_LOGIN_SUCCESS);
        // An outdated success is counted in the statistics, but its tokens aren't taken, and the
        // caller gets false.
        if (attempt != attempt_) return callback(false);
        OnLoginSuccess(answer);
        StorageManager::Instance().GetOrCreateProfile(callback);
    };
    APIManager::Instance().Send<CLogin, SLogin>(request, Bound(this, answered), Bound(this, failed));
}

void AccountManager::DescribeDevice(CLogin& request) const {
    // Before the progress has been read, the request goes without these ids; the group, the device
    // id and the platform are sent in either case.
    if (const auto common = Common()) {
        request.set_adjust_id(common->AdjustId);
        request.set_invite_code(common->InviteCode);
        request.set_idfa(common->Idfa);
        request.set_idfv(common->Idfv);
        request.set_gps_adid(common->Gaid);
        request.set_firebase_instance_id(common->FirebaseInstanceId);
    }
    request.set_group_id(ChangeableConfig::Instance().GetGroups());
    request.set_device_id(DeviceHelper::GetDeviceId());
    request.set_platform(Platform(DeviceHelper::GetPlatform()));
}

void AccountManager::OnLoginSuccess(const SLogin& answer) {
    TakeTokens(answer);
    loginStatus = LoginStatus::LOGIN;
    loginResult_ = std::make_unique<SLogin>(answer);
    UpdateStorageAfterLogin(answer);
    // Tokens, status and storage are set before this, so whoever hears the event finds HasLogin
    // true and the new player's number in place.
    EventManager::Instance().Trigger<LoginEvent>().Trigger();
    APIManager::Instance().HeartBeat();
    APIManager::Instance().CloseWebsocket();  // The line opens again with the new token.
    ChangeableConfig::Instance().SetGroupId(answer.group_id());
    ConfigHubManager::Instance().OnLoginSuccess();
}

void AccountManager::UpdateStorageAfterLogin(const SLogin& answer) {
    const auto common = Common();
    if (!common) return;
    // This has to come before the fields are taken, because ChangePlayer empties some of them. If
    // 7 is stored and the answer says 9, the Facebook name of 7 goes first and that of 9 is filled
    // in below. With equal numbers nothing is emptied.
    if (common->PlayerId != answer.player_id()) ChangePlayer(answer.player_id());

    // What the answer leaves out stays as it is, and so does what is known already, where `once` says so.
    const auto take = [](auto& field, const std::string& value) {
        if (!value.empty()) field = value;
    };
    const auto takeOnce = [&](auto& field, const std::string& value) {
        if (field->empty()) take(field, value);
    };
    take(common->FacebookId, answer.facebook_id());
    take(common->FacebookName, answer.facebook_name());
    take(common->FacebookEmail, answer.facebook_email());
    // Zero means that no time is known yet. ChangePlayer doesn't reset it, so the time of the
    // first login outlasts a change of player.
    if (common->InstalledAt == 0) common->InstalledAt = answer.timestamp();
    takeOnce(common->Adid, SystemInfomation::GetADID());
    takeOnce(common->Country, answer.region().country_code());
    takeOnce(common->Region, answer.region().region_code());
    takeOnce(common->TimeZone, answer.region().time_zone());
    takeOnce(common->AppleAccountId, answer.apple_account_id());
}

// The counters belong to the old player's progress on the server. The new one may have the same number for
// quite another progress, which must not be overwritten without a question.
void AccountManager::ChangePlayer(std::uint64_t playerId) {
    const auto common = Common();
    const auto forget = [](auto&... fields) { ((fields = std::string()), ...); };
    // With number 0 there was no player before: nobody has to be told, and the fields needn't be
    // emptied.
    if (common->PlayerId != 0) {
        // Whoever listens must still find the old player, as Player() reads PlayerId; so the new
        // number is written only further down.
        PlayerChanging();
        ConfigHubManager::Instance().ForgetPlayer();
        forget(common->FacebookId, common->FacebookName, common->FacebookEmail, common->AppleAccountId,
               common->Email);
    }
    common->Extensions.Clear();
    common->PlayerId = playerId;
    StorageManager::Instance().ForgetServer();
}
