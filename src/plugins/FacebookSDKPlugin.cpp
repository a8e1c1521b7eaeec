/*
 * Signs the player in through the social network and turns its answers into the game's own user
 * record and error codes. Login and ReauthToken translate permission numbers into the network's
 * names; the answers come back to OnLogin and OnReauth, which read the current token, fill
 * m_UserInfo_ from it and tell the login dispatcher. The token stays with the network, so it is
 * read afresh for each answer. Advertisement events go straight to the network, apart from all
 * this.
 */
#include "plugins/FacebookSDKPlugin.h"

#include <algorithm>

#include "engine/time/Clock.h"
#include "plugins/SDK.h"
#include "util/DebugUtil.h"

namespace {

constexpr const char* name = "FaceBook";

bool Has(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

std::vector<int> PermissionsOf(const std::vector<std::string>& names) {
    std::vector<int> permissions{Constants::kUserPermissionPublish};  // Everybody has that.
    if (Has(names, "public_profile")) permissions.push_back(Constants::kUserPermissionBasicInfo);
    if (Has(names, "publish")) permissions.push_back(Constants::kUserPermissionPublish);
    if (Has(names, "user_friends")) permissions.push_back(Constants::kUserPermissionFriendList);
    return permissions;
}

}  // namespace

void FacebookSDKPlugin::Initialize() {
    m_PluginDefine = {GetAppId(), name, "1.0"};
    // Runs when the network has answered, so it asks again whether the start has worked before it
    // reports the game as active.
    const auto initialized = [this] {
        if (network_.IsInitialized())
            network_.ActivateApp();
        else
            DebugUtil::LogWarning("FacebookSDKPlugin ----> Failed to Initialize Facebook SDK");
    };
    // The speed is kept before it is set to 0, or 0 would be what comes back. A game at speed 2
    // stops while it is hidden and goes on at 2.
    const auto gameShown = [this](bool isShown) {
        if (!isShown) m_LastTimeScale_ = Clock::Speed();
        Clock::SetSpeed(isShown ? m_LastTimeScale_ : 0);
    };
    if (network_.IsInitialized())
        network_.ActivateApp();
    else
        network_.Initialize(Bound(this, initialized), Bound(this, gameShown));
    DebugUtil::Log("FacebookSDKPlugin.Initialize ----> the fb appId is {0}", GetAppId());
}

std::optional<SocialNetwork::Token> FacebookSDKPlugin::LivingToken() const {
    auto token = network_.CurrentToken();
    // A token that ends at this very moment has run out already: expires 5000 at time 5000 gives
    // none.
    if (token && token->expires <= Clock::WallTime()) token.reset();
    return token;
}

// Fills in only these four fields of a record that exists. OnLogin and OnReauth reset the record
// first, so that nothing of an earlier user stays in it.
void FacebookSDKPlugin::TakeUser(const SocialNetwork::Token& token) {
    if (!m_UserInfo_) m_UserInfo_.emplace();
    m_UserInfo_->userId = token.userId;
    m_UserInfo_->userToken = token.text;
    m_UserInfo_->status = Constants::kLoginStatusUserLogin;
    m_UserInfo_->userPermissions = PermissionsOf(token.permissions);
}

// The user goes along with an error, too: after a failed attempt that is whoever was known before,
// or nobody.
void FacebookSDKPlugin::Tell(UserLoginDispatcher::Event& event, const SDKError& error) const {
    event(name, m_UserInfo_, error);
}

// ---- Signing in ----

// What the network calls the things that a player can allow.
std::vector<std::string> FacebookSDKPlugin::NamesOf(const std::vector<int>& permissions) {
    // The result follows the order of this table, not that of the question, and names each
    // permission once. Friend list and basic info asked together give public_profile, email,
    // user_friends. Numbers that the table lacks are left out.
    static const std::pair<int, std::vector<std::string>> all[] = {
        {Constants::kUserPermissionBasicInfo, {"public_profile", "email"}},
        {Constants::kUserPermissionPublish, {"publish_actions"}},
        {Constants::kUserPermissionFriendList, {"user_friends"}}};
    std::vector<std::string> names;
    for (const auto& [permission, own] : all)
        if (std::ranges::find(permissions, permission) != permissions.end())
            names.insert(names.end(), own.begin(), own.end());
    return names;
}

SDKError FacebookSDKPlugin::Cancelled(const char* text) {
    return {.err = Constants::kErrorUserCanceled, .errmsg = text};
}
SDKError FacebookSDKPlugin::Failed(const std::string& text) {
    return {.err = Constants::kErrorChannelError, .channelErrno = -1, .errmsg = text};
}

// A player who has allowed everything already isn't asked again.
void FacebookSDKPlugin::Login(const std::vector<int>& allPermission) {
    const std::vector<std::string> names = NamesOf(allPermission);
    if (const auto token = LivingToken()) {
        // Stops at the first name that the token lacks, so the log tells only that one. With no
        // names at all, any living token is enough.
        const bool isComplete = std::ranges::all_of(names, [&](const std::string& asked) {
            const bool isAllowed = Has(token->permissions, asked);
            if (!isAllowed)
                DebugUtil::Log("FacebookSDKPlugin.Login ----> permission {0} requested is not exists", asked);
            return isAllowed;
        });
        // OnLogin fetches the token itself, so an empty result will do. The listeners are called
        // before Login returns here.
        if (isComplete) return OnLogin({});
        DebugUtil::Log("FacebookSDKPlugin.Login ----> because permission not satisfy, we still will login.");
    }
    network_.LogIn(names, Bound(this, &FacebookSDKPlugin::OnLogin));
}

void FacebookSDKPlugin::OnLogin(const Result& result) {
    auto& event = SDK::Instance().loginDispatcher.onLoginOver;
    // The token decides, not the result: as long as one is alive the player counts as signed in,
    // even if he has closed the dialog.
    if (const auto token = LivingToken()) {
        m_UserInfo_.reset();
        TakeUser(*token);
        return Tell(event);
    }
    Tell(event, result.isCancelled ? Cancelled("user canceled") : Failed(result.error));
}

void FacebookSDKPlugin::ReauthToken(const std::vector<int>& allPermission) {
    network_.LogIn(NamesOf(allPermission), Bound(this, &FacebookSDKPlugin::OnReauth));
}

void FacebookSDKPlugin::OnReauth(const Result& result) {
    auto& event = SDK::Instance().loginDispatcher.onReauthAccessTokenOver;
    // Unlike in OnLogin, cancelling is looked at first. The token from before may still be alive,
    // and would make a refusal look like a fresh consent.
    if (result.isCancelled) return Tell(event, Cancelled("ReAuthCallback user canceled"));
    const auto token = LivingToken();
    if (!token) return Tell(event, Failed(result.error));
    m_UserInfo_.reset();
    TakeUser(*token);
    Tell(event);
}

// ---- What its advertisements have led to ----

void FacebookSDKPlugin::LogAdEvent(AD_Type type, AD_Event_Type event) {
    if (type != AD_Type::Interstitial && type != AD_Type::RewardVideo)
        return DebugUtil::LogWarning("Ad Type Not Supported");
    if (event != AD_Event_Type::Impression && event != AD_Event_Type::Click)
        return DebugUtil::LogWarning("Ad Event Type Not Supported");
    if (!network_.IsInitialized()) return;
    // The checks above leave two types and two events, so one question each is enough: a click on
    // a rewarded video becomes AdClick with ad_type Rewarded.
    network_.LogEvent(event == AD_Event_Type::Impression ? "AdImpression" : "AdClick", 1,
                      {{"ad_type", type == AD_Type::Interstitial ? "Interstitial" : "Rewarded"}});
}
