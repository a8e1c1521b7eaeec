#pragma once

#include <optional>

#include "engine/system/Pending.h"
#include "framework/Manager.h"
#include "plugins/IUserLogin.h"

// Signing in with the account of a device maker. It isn't offered on this platform.
class AppleLoginManager : public Manager<AppleLoginManager> {
public:
    bool IsCurrentPlatformSupported() const { return false; }
    bool IsLoggedIn() { return Pending("AppleLoginManager::IsLoggedIn", false); }
    std::optional<UserInfo> GetUserInfo() { return {}; }
    void Login(UserLoginCallback callback) { Refuse(std::move(callback)); }
    void LogOut(UserLoginCallback callback) { Refuse(std::move(callback)); }

private:
    void Refuse(UserLoginCallback callback) {
        Pending("AppleLoginManager");
        Start(AnswerNo(std::move(callback)));
    }
    static Routine AnswerNo(UserLoginCallback callback) {
        co_await NextFrame();
        callback("", {}, {.err = Constants::kErrorNotSupported});
    }
};
