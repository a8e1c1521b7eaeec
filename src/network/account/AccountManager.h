#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/data/Fields.h"
#include "framework/Manager.h"

class StorageCommon;
struct UserInfo;
namespace QuorraKit::Network::API::Protocol {
class CLogin;
class SLogin;
}  // namespace QuorraKit::Network::API::Protocol

// How the player stands with the game's server. While a login is under way, and while a token that has run
// out is being renewed, requests wait.
enum class LoginStatus { LOGOUT = 0, LOGIN_LOCKING = 1, LOGIN = 2, TOKEN_EXPIRED = 3 };
NAMES(LoginStatus, LOGOUT, LOGIN_LOCKING, LOGIN, TOKEN_EXPIRED)

// The player's login with the game's server. Nobody has to type anything: the device itself is an account,
// and a social network or a device maker can be bound to it, so that the player finds his progress on any
// other device. Once he has tapped Play, a lost login comes back by itself.
//
// Each callback gets one answer. Where there is another one for a cancelled sign-in, that comes instead.
class AccountManager : public Manager<AccountManager> {
public:
    using CLogin = QuorraKit::Network::API::Protocol::CLogin;
    using SLogin = QuorraKit::Network::API::Protocol::SLogin;

    AccountManager();
    ~AccountManager() override;

    LoginStatus loginStatus = LoginStatus::LOGOUT;
    // What each request shows the server. Whoever has it is this player, so no log tells it.
    std::string token;
    std::string LastErrorMessage;  // Why the last sign-in or binding has failed.
    // Another player takes this one's place in the next moment: the last chance to do something in his name.
    Signal<> PlayerChanging;

    bool HasLogin() const { return loginStatus == LoginStatus::LOGIN; }
    // Who has logged in last, by his number; 0 before that.
    static std::uint64_t Player();
    // Forgets what lets this device in. A login that is under way leads nowhere.
    void Clear();
    // For the requests: the server doesn't take the token any more,
    void OnTokenExpire();
    // or the player has logged in elsewhere, or was away too long.
    void OnRefreshTokenExpire();

    // ---- Ways in: AccountManager.Login.cpp ----

    // Logs the player in, in the way that he has used before. It has worked once his progress has been
    // compared with the server's.
    void Login(Callback<bool> callback, Callback<> cancelled = {});
    // Logs the player in when he taps on play. What the server has just been asked decides which home he
    // sees, as he may have played on another device: so that comes first.
    void LoginForPlay(Callback<bool> callback);
    // Whether a service asks the player who he is. He takes as long as he needs for that.
    bool IsAskingPlayer() const;

    // ---- Signing in with others: AccountManager.Binding.cpp ----

    bool HasBindFacebook() const;
    bool HasBindApple() const;
    bool HasBindEmail() const;
    std::string GetFacebookId() const;
    // Binds the account to whoever signs in. If he has another account already, the device changes to that.
    // `signedIn` comes in between, when he has done so and the server is asked.
    void BindFacebook(Callback<bool> callback, Callback<> cancelled = {}, Callback<> signedIn = {});
    void BindApple(Callback<bool> callback, Callback<> cancelled = {}, Callback<> signedIn = {});

    void InitImmediately() override;
    void Started() override;
    void Frame() override;

    // ---- Spare: the game does without these ----

    void LoginWithEmailAndPassword(const std::string& email, const std::string& password,
                                   Callback<bool> callback);
    // Unbinds the account from the service, and signs out there.
    void LogoutWithFacebook(Callback<bool> callback);
    void LogoutWithApple(Callback<bool> callback);

private:
    // Who the player is, in his progress; none before that has been read.
    static Ref<StorageCommon> Common();
    void TakeTokens(const SLogin& answer);
    void DropToken();
    void LoginAgain();
    void RefreshActiveDays();

    bool IsSettling() const;
    Routine LoginSoon(Callback<bool> callback);
    void Relogin(Callback<bool> callback);
    void LoginWithDeviceId(Callback<bool> callback);
    void LoginWithFacebook(Callback<bool> callback, Callback<> cancelled);
    void LoginWithApple(Callback<bool> callback, Callback<> cancelled);
    void Login(CLogin request, Callback<bool> callback);
    void DescribeDevice(CLogin& request) const;
    void OnLoginSuccess(const SLogin& answer);
    void UpdateStorageAfterLogin(const SLogin& answer);
    void ChangePlayer(std::uint64_t playerId);

    // `Kind` is one of the services, with its ways to say who the player is.
    template <class Kind>
    void SignIn(Callback<const UserInfo&> signedIn, Callback<> cancelled);
    template <class Kind>
    void LoginAs(const UserInfo& user, Callback<bool> callback);
    template <class Kind>
    void Bind(Callback<bool> callback, Callback<> cancelled, Callback<> signedIn);
    template <class Kind>
    void BindWithServer(const UserInfo& user, Callback<bool> callback);
    template <class Kind>
    void ChangeToOwner(const UserInfo& user, Callback<bool> callback);
    void ReauthFacebook(Callback<bool> callback, Callback<> cancelled = {}, Callback<> signedIn = {});

    std::string refreshToken_;
    std::unique_ptr<SLogin> loginResult_;  // The last one.
    bool isGreeting_ = false;              // The server hasn't answered since the start.
    int attempt_ = 0;                      // Only the last attempt to log in counts.
    bool loginCalled_ = false;             // The player wants to be logged in.
    float autoLoginTimer_ = 0, refreshActiveTimer_ = 0;

    // ---- Spare: the game does without these ----

    template <class Kind>
    void Unbind(Callback<bool> callback);
};
