/*
 * Ties the player's account to Facebook or Apple, or logs him in through one of them. Both go
 * through the same templates, where the struct given as Kind supplies the request types, the proof
 * and what is kept of the answer. SignIn gets a user from the service; then LoginAs sends a login
 * or, where there is an account already, BindWithServer a request to bind. An identity that is
 * already taken leads on to ChangeToOwner. Reasons for failures are left in LastErrorMessage.
 */
#include "network/account/AccountManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "network/account/AppleLoginManager.h"
#include "network/account/FacebookManager.h"
#include "protocol/ProtocolText.h"
#include "protocol/account.pb.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

// What was kept first stays, even if a later answer says something else, and an empty value
// changes nothing.
void KeepOnce(auto& field, const std::string& value) {
    if (field->empty() && !value.empty()) field = value;
}

// Both services go the same way. They differ in what proves to the server who the player is, and in what is
// kept of it.
struct Facebook {
    using Service = FacebookManager;
    using BindRequest = CBindFacebook;
    using BindAnswer = SBindFacebook;
    static constexpr const char* name = "facebook";
    // Becomes the LastErrorMessage when the service counts the player as logged in but has no user
    // to give.
    static constexpr const char* nobody = "IsLoggedInAndEmptyFacebookToken";
    static constexpr ErrorCode isTaken = FACEBOOK_ALREADY_BINDED_ERROR;

    // Request is CLogin as well as the request to bind, so both messages must offer the same
    // setters. The result tells whether there is enough proof to send anything.
    template <class Request>
    static bool Prove(const UserInfo& user, Request& request) {
        request.set_facebook_token(user.userToken);
        return !user.userToken.empty();
    }
    static void Keep(StorageCommon& common, const SBindFacebook& answer) {
        KeepOnce(common.FacebookId, answer.facebook_id());
        KeepOnce(common.FacebookName, answer.facebook_name());
        KeepOnce(common.FacebookEmail, answer.facebook_email());
    }
};

struct Apple {
    using Service = AppleLoginManager;
    using BindRequest = CBindApple;
    using BindAnswer = SBindApple;
    static constexpr const char* name = "apple";
    static constexpr const char* nobody = "IsLoggedInAndEmptyAppleToken";
    static constexpr ErrorCode isTaken = APPLE_ID_ALREADY_BINDED_ERROR;

    template <class Request>
    static bool Prove(const UserInfo& user, Request& request) {
        request.set_apple_identity_token(user.appleIdentityToken);
        request.set_apple_authorization_code(user.appleAuthorizationCode);
        // Both parts are needed: with only one of them nothing is sent, and the caller hears
        // false.
        return !user.appleIdentityToken.empty() && !user.appleAuthorizationCode.empty();
    }
    static void Keep(StorageCommon& common, const SBindApple& answer) {
        KeepOnce(common.AppleAccountId, answer.apple_account_id());
    }
};

}  // namespace

// ---- What is bound ----

bool AccountManager::HasBindFacebook() const { return !GetFacebookId().empty(); }
bool AccountManager::HasBindEmail() const { return Common() && !Common()->Email->empty(); }
// Without a common record the id is empty, and HasBindFacebook then says no.
std::string AccountManager::GetFacebookId() const { return Common() ? Common()->FacebookId.Get() : ""; }

bool AccountManager::HasBindApple() const {
    // Where the platform doesn't support this login the answer is no, even if the save holds an id
    // from another device.
    return AppleLoginManager::Instance().IsCurrentPlatformSupported() && Common() &&
           !Common()->AppleAccountId->empty();
}

void AccountManager::BindFacebook(Callback<bool> callback, Callback<> cancelled, Callback<> signedIn) {
    // Comes before the look at the bound id: a player who is bound but whose sign-in has expired
    // would otherwise get a plain true, and nothing would be renewed.
    if (FacebookManager::Instance().HasSignInExpired()) return ReauthFacebook(callback, cancelled, signedIn);
    if (HasBindFacebook())
        callback(true);
    else
        Bind<Facebook>(callback, cancelled, signedIn);
}

void AccountManager::BindApple(Callback<bool> callback, Callback<> cancelled, Callback<> signedIn) {
    if (HasBindApple())
        callback(true);
    else
        Bind<Apple>(callback, cancelled, signedIn);
}

// ---- The way there ----

void AccountManager::LoginWithFacebook(Callback<bool> callback, Callback<> cancelled) {
    // Goes straight to LoginAs whatever loginStatus says, unlike BindFacebook, which binds to an
    // account that is there.
    SignIn<Facebook>([=, this](const UserInfo& user) { LoginAs<Facebook>(user, callback); }, cancelled);
}

void AccountManager::LoginWithApple(Callback<bool> callback, Callback<> cancelled) {
    SignIn<Apple>([=, this](const UserInfo& user) { LoginAs<Apple>(user, callback); }, cancelled);
}

// Nobody, as an empty user, when the player hasn't signed in.
template <class Kind>
void AccountManager::SignIn(Callback<const UserInfo&> signedIn, Callback<> cancelled) {
    auto& service = Kind::Service::Instance();
    if (service.IsLoggedIn()) {
        const auto user = service.GetUserInfo();
        if (!user) LastErrorMessage = Kind::nobody;
        // Here signedIn runs before SignIn returns, so callers must be ready for the answer at
        // once.
        return signedIn(user.value_or(UserInfo()));
    }
    const auto over = [=, this](const std::string&, const std::optional<UserInfo>& user,
                                const SDKError& error) {
        // Without a cancelled callback a cancel goes on like any other failure: the message is
        // kept and an empty user passed on. Prove turns that one down, so the caller still hears
        // false.
        if (error.err == Constants::kErrorUserCanceled && cancelled) return cancelled();
        if (error.err) LastErrorMessage = error.errmsg;
        signedIn(error.err ? UserInfo() : user.value_or(UserInfo()));
    };
    service.Login(Bound(this, over));
}

template <class Kind>
void AccountManager::LoginAs(const UserInfo& user, Callback<bool> callback) {
    // One request serves both services; Prove fills in the fields of its own. An empty user ends
    // in callback(false) without any traffic.
    CLogin request;
    if (Kind::Prove(user, request))
        Login(request, callback);
    else
        callback(false);
}

// A player who is just being logged in keeps his account: the request waits for that.
template <class Kind>
void AccountManager::Bind(Callback<bool> callback, Callback<> cancelled, Callback<> signedIn) {
    const auto goOn = [=, this](const UserInfo& user) {
        signedIn();
        // Read only now and not when Bind was called, because the status may have changed while
        // the player was signing in.
        const bool hasAccount = loginStatus != LoginStatus::LOGOUT;
        if (hasAccount)
            BindWithServer<Kind>(user, callback);
        else
            LoginAs<Kind>(user, callback);
    };
    SignIn<Kind>(goOn, cancelled);
}

template <class Kind>
void AccountManager::BindWithServer(const UserInfo& user, Callback<bool> callback) {
    typename Kind::BindRequest request;
    if (!Kind::Prove(user, request)) return callback(false);

    const auto bound = [=](const typename Kind::BindAnswer& answer) {
        // The ids are in the common record before GetOrCreateProfile starts, which then takes over
        // the callback.
        Kind::Keep(*Common(), answer);
        StorageManager::Instance().GetOrCreateProfile(callback);
    };
    const auto failed = [=, this](ErrorCode code, const std::string& reason,
                                  const typename Kind::BindAnswer*) {
        DebugUtil::LogWarning("bind {0} failure errno {1} errmsg {2}", Kind::name, ValueText(code), reason);
        // No failure yet: the identity belongs to another account, so the game changes to that
        // one, and callback hears how that login ends.
        if (code == Kind::isTaken) return ChangeToOwner<Kind>(user, callback);
        if (code == FACEBOOK_AUTH_EXPIRE_ERROR) FacebookManager::Instance().RefuseSignIn();
        LastErrorMessage = reason;
        callback(false);
    };
    APIManager::Instance().Send<typename Kind::BindRequest, typename Kind::BindAnswer>(
        request, Bound(this, bound), Bound(this, failed));
}

// The owner's progress takes this one's place, with whatever it says of his name: so that is written once
// more.
template <class Kind>
void AccountManager::ChangeToOwner(const UserInfo& user, Callback<bool> callback) {
    const auto changed = [=, this](bool isDone) {
        // Done before the callback, so whoever is told finds the storage already updated. Without
        // a login result there is nothing to write.
        if (loginResult_) UpdateStorageAfterLogin(*loginResult_);
        callback(isDone);
    };
    // First the present account is cleared, then the proof that couldn't be bound serves to log in
    // as its owner.
    Clear();
    LoginAs<Kind>(user, Bound(this, changed));
}

// The network wants to be sure that it is still the same player.
void AccountManager::ReauthFacebook(Callback<bool> callback, Callback<> cancelled, Callback<> signedIn) {
    // Each step is told twice, to the analytics server by this and to the game by an event. The
    // request comes first, and the answer adds either a failure or a success.
    const auto report = [](BiEventCommon::CommonGameEventType type) {
        BIManager::Instance().SendCommonGameEvent(type, {});
    };
    auto& events = EventManager::Instance();
    report(BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_ACCESS_TOKEN_POP);
    events.Trigger<ReauthFacebookAccessTokenPopEvent>().Trigger();

    // The lambda may hold events by reference after this method has returned, because it refers to
    // the one EventManager and not to a local object.
    const auto over = [=, this, &events](const std::string&, const std::optional<UserInfo>& user,
                                         const SDKError& error) {
        if (error.err) LastErrorMessage = error.errmsg;
        // An answer without an error can still lack the user or his token. That counts as a
        // failure too, so the login below has a token to send.
        if (error.err || !user || user->userToken.empty()) {
            report(BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_DATA_ACCESS_FAILURE);
            events.Trigger<ReauthFacebookAccessTokenFailureEvent>().Trigger();
            // A cancel has been reported as a failure by now; it differs only in that cancelled is
            // called in place of callback.
            if (error.err == Constants::kErrorUserCanceled && cancelled) return cancelled();
            return callback(false);
        }
        report(BiEventCommon::COMMON_GAME_EVENT_TYPE_REAUTH_FACEBOOK_ACCESS_TOKEN_SUCCESS);
        events.Trigger<ReauthFacebookAccessTokenSuccessEvent>().Trigger();
        signedIn();
        // The fresh token goes out with a login and not with a request to bind, even if the player
        // has an account.
        LoginAs<Facebook>(*user, callback);
    };
    FacebookManager::Instance().ReauthFacebookToken(Bound(this, over));
}
