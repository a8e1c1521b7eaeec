/*
 * Signs the player in through the SDK's login service and keeps a mark in the preferences when
 * that sign-in is no longer accepted. RefuseSignIn sets the mark, Login then goes by
 * ReauthFacebookToken, and a sign-in or renewal without an error removes it. InitImmediately has
 * to run before the first question, as it connects the SDK's answers.
 */
#include "network/account/FacebookManager.h"

#include <utility>

#include "config/ConfigurationController.h"
#include "engine/data/Preferences.h"
#include "plugins/SDK.h"

namespace {

REGISTER_COMPONENT(FacebookManager);

constexpr const char* refusal = "FBAccessTokenReauth";

// Each setting switches one permission on, and the order of the table is kept: with only the first
// and the last on, the list has those two.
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
    const auto signedIn = [](const std::string&, const std::optional<UserInfo>&, const SDKError& error) {
        // A failed try leaves the mark as it was, so the next Login asks for a renewal again.
        if (!error.err) Preferences::SetInt(refusal, 0);
    };
    dispatcher.onLoginOver.Add(Bound(this, signedIn));
    dispatcher.onReauthAccessTokenOver.Add(Bound(this, signedIn));
    login_.Hear(dispatcher.onLoginOver);
    logout_.Hear(dispatcher.onLogoutOver);
    reauth_.Hear(dispatcher.onReauthAccessTokenOver);
}

bool FacebookManager::IsLoggedIn() const {
    IUserLogin* service = SDK::Instance().loginService;
    // The mark outweighs the service, which may still hold a token that the server has turned
    // down. AccountManager::LoginAgain relies on this to leave the player in peace.
    return service && service->CheckLoggedIn() && !IsSignInRefused();
}

bool FacebookManager::IsSignInRefused() const { return Preferences::GetInt(refusal) == 1; }
void FacebookManager::RefuseSignIn() { Preferences::SetInt(refusal, 1); }

std::optional<UserInfo> FacebookManager::GetUserInfo() const {
    IUserLogin* service = SDK::Instance().loginService;
    return service ? service->GetUserInfo() : std::nullopt;
}

// Whoever counts as signed in is only asked to confirm it.
void FacebookManager::Login(UserLoginCallback callback) {
    // The renewal has its own question, reauth_, with its own signal, so its answer doesn't come
    // through login_.
    if (IsSignInRefused()) return ReauthFacebookToken(std::move(callback));
    IUserLogin* service = SDK::Instance().loginService;
    if (login_.Ask(service, std::move(callback))) service->Login(Permissions());
}

void FacebookManager::ReauthFacebookToken(UserLoginCallback callback) {
    IUserLogin* service = SDK::Instance().loginService;
    if (reauth_.Ask(service, std::move(callback))) service->ReauthToken(Permissions());
}
