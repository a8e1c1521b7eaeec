#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// The player's login with the game's server.
class AccountManager : public Manager<AccountManager> {
public:
    bool HasLogin() { return Pending("AccountManager::HasLogin", false); }
    // Calls back with whether it worked, in another frame.
    void Login(Callback<bool> callback) {
        Pending("AccountManager::Login");
        Start(AnswerNo(std::move(callback)));
    }
    // Forgets what the device knows of an account.
    void Clear() { Pending("AccountManager::Clear"); }

private:
    static Routine AnswerNo(Callback<bool> callback) {
        co_await NextFrame();
        callback(false);
    }
};
