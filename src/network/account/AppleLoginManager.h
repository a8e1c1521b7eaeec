#pragma once

#include <optional>

#include "framework/Manager.h"
#include "network/account/LoginQuestion.h"

// Signing in with the account of a device maker. No service for it comes with this platform: nobody is signed
// in, and whoever tries hears so.
class AppleLoginManager : public Manager<AppleLoginManager> {
public:
    bool IsCurrentPlatformSupported() const;
    bool IsLoggedIn() const;
    std::optional<UserInfo> GetUserInfo() const;
    // Lets the player sign in. Each caller gets one answer.
    void Login(UserLoginCallback callback);
    // Whether he is being asked, and hasn't answered yet.
    bool IsAsking() const { return login_.IsOpen(); }

    void InitImmediately() override;

    // ---- Spare: the game does without these ----

    // Whether the player could still bind such an account.
    bool CanShowAppleLogin() const;
    void LogOut(UserLoginCallback callback);  // Answers as Login does.

private:
    LoginQuestion login_{"login"}, logout_{"logout"};
};
