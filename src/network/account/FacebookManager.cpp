#include "network/account/FacebookManager.h"

#include <utility>

#include "config/ConfigurationController.h"
#include "plugins/SDK.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(FacebookManager);

std::vector<int> Permissions() {
    const auto& settings = ConfigurationController::Instance();
    const std::pair<bool, int> asked[] = {
        {settings.kUserPermissionLoginToken, Constants::kUserPermissionLoginToken},
        {settings.kUserPermissionBasicInfo, Constants::kUserPermissionBasicInfo},
        {settings.kUserPermissionPublish, Constants::kUserPermissionPublish},
        {settings.kUserPermissionFriendList, Constants::kUserPermissionFriendList}};
    std::vector<int> permissions;
    for (const auto& [isAsked, permission] : asked)
        if (isAsked) permissions.push_back(permission);
    return permissions;
}

}  // namespace

void FacebookManager::InitImmediately() {
    auto& dispatcher = SDK::Instance().loginDispatcher;
    Hear(dispatcher.onLoginOver, login_);
    Hear(dispatcher.onLogoutOver, logout_);
    Hear(dispatcher.onReauthAccessTokenOver, reauth_);
}

bool FacebookManager::IsLoggedIn() const {
    IUserLogin* service = SDK::Instance().loginService;
    return service && service->CheckLoggedIn();
}

std::optional<UserInfo> FacebookManager::GetUserInfo() const {
    IUserLogin* service = SDK::Instance().loginService;
    return service ? service->GetUserInfo() : std::nullopt;
}

void FacebookManager::Login(UserLoginCallback callback) {
    if (Ask(login_, std::move(callback))) SDK::Instance().loginService->Login(Permissions());
}

void FacebookManager::LogOut(UserLoginCallback callback) {
    if (Ask(logout_, std::move(callback))) SDK::Instance().loginService->Logout();
}

void FacebookManager::ReauthFacebookToken(UserLoginCallback callback) {
    if (Ask(reauth_, std::move(callback))) SDK::Instance().loginService->ReauthToken(Permissions());
}

bool FacebookManager::Ask(Question& question, UserLoginCallback callback) {
    Answer(question, "", {}, {.err = Constants::kErrorHasInProgress, .errmsg = "somebody else has asked"});
    question.waiting = std::move(callback);
    if (SDK::Instance().loginService) return true;
    Answer(question, "", {}, {.err = Constants::kErrorNotSupported, .errmsg = "there is no social network"});
    return false;
}

void FacebookManager::Hear(UserLoginDispatcher::Event& event, Question& question) {
    event.Add(Bound(this, [&question](const std::string& pluginId, const std::optional<UserInfo>& user,
                                      const SDKError& error) {
        if (error.err)
            DebugUtil::LogWarning("{0} {1} failed: {2}", pluginId, question.name, error.errmsg);
        else
            DebugUtil::Log("{0} {1}: {2}", pluginId, question.name, user ? user->userName : "nobody");
        Answer(question, pluginId, user, error);
    }));
}

void FacebookManager::Answer(Question& question, const std::string& pluginId,
                             const std::optional<UserInfo>& user, const SDKError& error) {
    std::exchange(question.waiting, {})(pluginId, user, error);
}
