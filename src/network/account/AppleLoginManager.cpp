/*
 * Passes sign-ins to the SDK's Apple service, with InitImmediately tying the two questions to the
 * SDK's answers; where there is no service, nobody counts as signed in.
 */
#include "network/account/AppleLoginManager.h"

#include <utility>

#include "plugins/SDK.h"

REGISTER_COMPONENT(AppleLoginManager);

// Looked up on each call and not kept, so null must be expected each time.
static IUserLogin* Service() { return SDK::Instance().AppleLoginService; }

void AppleLoginManager::InitImmediately() {
    login_.Hear(SDK::Instance().AppleLoginDispatcher.onLoginOver);
    logout_.Hear(SDK::Instance().AppleLoginDispatcher.onLogoutOver);
}

bool AppleLoginManager::IsCurrentPlatformSupported() const { return Service(); }

bool AppleLoginManager::IsLoggedIn() const { return Service() && Service()->CheckLoggedIn(); }

std::optional<UserInfo> AppleLoginManager::GetUserInfo() const {
    return Service() ? Service()->GetUserInfo() : std::nullopt;
}

void AppleLoginManager::Login(UserLoginCallback callback) {
    if (login_.Ask(Service(), std::move(callback))) Service()->Login({});
}
