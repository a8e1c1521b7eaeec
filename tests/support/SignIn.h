/*
 * Lets a test play the part of a login plugin. Login merely counts the request; the answer comes
 * when the test calls SignIn, which hands user and error to the SDK's dispatcher.
 */
#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

#include "plugins/SDK.h"

// A social network that answers when a test wants it to.
class SignInService : public IUserLogin {
public:
    std::optional<UserInfo> user;
    int logins = 0;

    // The player has said who he is; without a name he has changed his mind.
    void SignIn(const std::string& name) {
        // The name "ann" gives the token "local:ann". An empty name leaves an earlier user in
        // place, who is then passed along with the cancellation.
        if (!name.empty()) user = UserInfo{.userId = name, .userToken = "local:" + name};
        const SDKError error{.err = name.empty() ? Constants::kErrorUserCanceled : Constants::kErrorSuccess,
                             .errmsg = name.empty() ? "user canceled" : ""};
        SDK::Instance().loginDispatcher.onLoginOver("FaceBook", user, error);
    }

    std::optional<UserInfo> GetUserInfo() override { return user; }
    int GetUserLoginStatus() override { return Constants::kLoginStatusUnknown; }
    void Login(const std::vector<int>& permissions) override {
        ++logins;
        // The same permissions in another order fail the test, too.
        EXPECT_EQ(permissions, (std::vector<int>{1, 2, 4}));
    }
    void ReauthToken(const std::vector<int>&) override {}
    bool CheckLoggedIn() override { return user.has_value(); }
    void RefreshUserInfo() override {}
    void ChangePermission(const std::vector<int>&) override {}
    void Logout() override {
        // Reset comes first, so a listener that asks CheckLoggedIn during the call below already
        // gets false.
        user.reset();
        SDK::Instance().loginDispatcher.onLogoutOver("FaceBook", {}, {});
    }
    void LogAdEvent(AD_Type, AD_Event_Type) override {}
    void LogPurchaseEvent(double, const std::string&, const std::string&) override {}
};
