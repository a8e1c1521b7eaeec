#pragma once

#include <optional>

#include "framework/Manager.h"
#include "network/account/LoginQuestion.h"

// Signing in with the account of a device maker. No service for it comes with this platform: nobody is signed
// in, and whoever tries hears so.
class AppleLoginManager : public Manager<AppleLoginManager> {
public:
    bool IsCurrentPlatformSupported() const;
    // Whether the player could still bind such an account.
    bool CanShowAppleLogin() const;
    bool IsLoggedIn() const;
    std::optional<UserInfo> GetUserInfo() const;
    // Let the player sign in or out. Each caller gets one answer.
    void Login(UserLoginCallback callback);
    void LogOut(UserLoginCallback callback);

    void InitImmediately() override;

private:
    LoginQuestion login_{"login"}, logout_{"logout"};
};
