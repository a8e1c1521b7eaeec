/*
 * Offers Apple's sign-in where the platform supports it and no Apple account is bound, and calls
 * the service's Logout only when Ask agrees.
 */
#include "network/account/AppleLoginManager.h"

#include <utility>

#include "network/account/AccountManager.h"
#include "plugins/SDK.h"

bool AppleLoginManager::CanShowAppleLogin() const {
    return IsCurrentPlatformSupported() && !AccountManager::Instance().HasBindApple();
}

void AppleLoginManager::LogOut(UserLoginCallback callback) {
    IUserLogin* service = SDK::Instance().AppleLoginService;
    if (logout_.Ask(service, std::move(callback))) service->Logout();
}
