#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "plugins/IServiceProvider.h"

// Hears how a question to a login service has ended; the user is the one who is signed in then, if any.
using UserLoginCallback =
    Callback<const std::string& /*pluginId*/, const std::optional<UserInfo>&, const SDKError&>;

// Tells whoever waits for a login service. Everything comes on the main thread.
struct UserLoginDispatcher {
    using Event = Signal<const std::string& /*pluginId*/, const std::optional<UserInfo>&, const SDKError&>;
    Event onLoginOver, onLogoutOver, onReauthAccessTokenOver;

    // ---- Spare: the game does without these ----

    Event onRefreshUserInfoOver, onChangePermissionOver;
};

// A service with which the player can say who he is. Its answers come through a dispatcher.
class IUserLogin : public IServiceProvider {
public:
    virtual std::optional<UserInfo> GetUserInfo() = 0;
    // Asks the player to sign in and to allow these things; each is a Constants::Permission.
    virtual void Login(const std::vector<int>& allPermission) = 0;
    // Asks the player once more, since the service wants to be sure.
    virtual void ReauthToken(const std::vector<int>& allPermission) = 0;
    virtual bool CheckLoggedIn() = 0;
    // Tells the service what its own advertisements have led to.
    virtual void LogAdEvent(AD_Type type, AD_Event_Type event) = 0;

    // ---- Spare: the game does without these ----

    virtual int GetUserLoginStatus() = 0;  // Constants::Login
    virtual void RefreshUserInfo() = 0;
    virtual void ChangePermission(const std::vector<int>& allPermission) = 0;
    virtual void Logout() = 0;
    // As LogAdEvent, for what was bought.
    virtual void LogPurchaseEvent(double price, const std::string& currency,
                                  const std::string& productId) = 0;
};
