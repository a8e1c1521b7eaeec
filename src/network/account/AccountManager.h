#pragma once

#include <cstdint>
#include <memory>
#include <optional>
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
// other device. Once there was a login, it is renewed as long as the game runs.
//
// Each callback gets one answer. Where there is one for a cancelled sign-in, that comes instead.
class AccountManager : public Manager<AccountManager> {
public:
    LoginStatus loginStatus = LoginStatus::LOGOUT;
    // What each request shows the server. Whoever has it is this player, so no log tells it.
    std::string token;
    std::string LastErrorMessage;  // Why the last sign-in or binding has failed.
    // Another player takes this one's place in the very next moment: the last chance to do something in his
    // name.
    Signal<> PlayerChanging;

    // ---- Login: AccountManager.cpp ----

    bool HasLogin() const { return loginStatus == LoginStatus::LOGIN; }
    // Logs the player in, in the way that he has used before. It has worked when the server has his progress,
    // too.
    void Login(Callback<bool> callback, Callback<> cancelled = {});
    // Forgets what lets this device in.
    void Clear();

    // The server doesn't take the token any more.
    void OnTokenExpire();
    // The player has logged in elsewhere, or was away too long.
    void OnRefreshTokenExpire();

    // ---- Other ways in: AccountManager.Binding.cpp ----

    bool HasBindFacebook() const;
    bool HasBindApple() const;
    bool HasBindEmail() const;
    std::string GetFacebookId() const;
    // Binds the account to somebody who signs in. If he has an account already, the device changes to that.
    void BindFacebook(Callback<bool> callback, Callback<> cancelled = {});
    void BindApple(Callback<bool> callback, Callback<> cancelled = {});
    // Signs out and unbinds.
    void LogoutWithFacebook(Callback<bool> callback);
    void LogoutWithApple(Callback<bool> callback);

    void InitImmediately() override;
    void Frame() override;

private:
    // Who the player is, in his progress; none before that has been read.
    static Ref<StorageCommon> Common();
};
