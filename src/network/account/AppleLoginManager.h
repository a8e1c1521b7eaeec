#pragma once

#include <optional>

#include "framework/Manager.h"
#include "plugins/IUserLogin.h"

// Signing in with the account of a device maker. No service for it comes with this platform: nobody is signed
// in, and whoever tries hears so.
class AppleLoginManager : public Manager<AppleLoginManager> {
public:
    bool IsCurrentPlatformSupported() const { return false; }
    bool IsLoggedIn() const { return false; }
    std::optional<UserInfo> GetUserInfo() const { return {}; }
    void Login(const UserLoginCallback& callback) const { Refuse(callback); }
    void LogOut(const UserLoginCallback& callback) const { Refuse(callback); }

private:
    static void Refuse(const UserLoginCallback& callback) {
        callback("", {}, {.err = Constants::kErrorNotSupported, .errmsg = "not on this platform"});
    }
};
