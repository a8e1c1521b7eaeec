#pragma once

#include <optional>

#include "engine/system/Pending.h"
#include "framework/Manager.h"
#include "plugins/IUserLogin.h"

// The game's one way to the social network: there the player signs in, and has his friends.
class FacebookManager : public Manager<FacebookManager> {
public:
    bool IsLoggedIn() { return Pending("FacebookManager::IsLoggedIn", false); }
    std::optional<UserInfo> GetUserInfo() { return {}; }
    // Lets the player sign in, sign out, or confirm who he is. Whoever asks hears one answer.
    void Login(UserLoginCallback callback) { Refuse(std::move(callback)); }
    void LogOut(UserLoginCallback callback) { Refuse(std::move(callback)); }
    void ReauthFacebookToken(UserLoginCallback callback) { Refuse(std::move(callback)); }

private:
    void Refuse(UserLoginCallback callback) {
        Pending("FacebookManager");
        Start(AnswerNo(std::move(callback)));
    }
    static Routine AnswerNo(UserLoginCallback callback) {
        co_await NextFrame();
        callback("", {}, {.err = Constants::kErrorNotSupported});
    }
};
