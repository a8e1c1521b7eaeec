#pragma once

#include <string>

#include "engine/data/Fields.h"
#include "engine/system/Pending.h"
#include "framework/Manager.h"

// How the player stands with the game's server. While a login is under way, and while a token that has run
// out is being renewed, requests wait.
enum class LoginStatus { LOGOUT = 0, LOGIN_LOCKING = 1, LOGIN = 2, TOKEN_EXPIRED = 3 };
NAMES(LoginStatus, LOGOUT, LOGIN_LOCKING, LOGIN, TOKEN_EXPIRED)

// The player's login with the game's server.
class AccountManager : public Manager<AccountManager> {
public:
    LoginStatus loginStatus = LoginStatus::LOGOUT;
    // What each request shows the server. Whoever has it is this player, so no log tells it.
    std::string token;

    bool HasLogin() const { return loginStatus == LoginStatus::LOGIN; }
    // Calls back with whether it worked, in another frame.
    void Login(Callback<bool> callback) {
        Pending("AccountManager::Login");
        Start(AnswerNo(std::move(callback)));
    }
    // Forgets what the device knows of an account.
    void Clear() { Pending("AccountManager::Clear"); }

    // The server doesn't take the token any more.
    void OnTokenExpire() { Pending("AccountManager::OnTokenExpire"); }
    // The player has logged in elsewhere, or was away too long.
    void OnRefreshTokenExpire() { Pending("AccountManager::OnRefreshTokenExpire"); }

private:
    static Routine AnswerNo(Callback<bool> callback) {
        co_await NextFrame();
        callback(false);
    }
};
