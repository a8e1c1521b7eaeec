#pragma once

#include "plugins/IUserLogin.h"
#include "plugins/SocialNetwork.h"

// Signs the player in with the social network, and keeps who he is there. Each answer of the network's is
// told once, through SDK::loginDispatcher.
class FacebookSDKPlugin : public IUserLogin, public Object {
public:
    explicit FacebookSDKPlugin(SocialNetwork& network) : network_(network) {}

    void Initialize();
    std::string GetAppId() const { return network_.AppId(); }

    std::optional<UserInfo> GetUserInfo() override { return m_UserInfo_; }
    void Login(const std::vector<int>& allPermission) override;
    void ReauthToken(const std::vector<int>& allPermission) override;
    bool CheckLoggedIn() override { return network_.IsLoggedIn() && m_UserInfo_; }
    void LogAdEvent(AD_Type type, AD_Event_Type event) override;

    // ---- Spare: the game does without these ----

    std::string GetAccessToken() const;
    int GetUserLoginStatus() override;
    void RefreshUserInfo() override;
    void ChangePermission(const std::vector<int>& allPermission) override;
    void Logout() override;
    void LogPurchaseEvent(double price, const std::string& currency, const std::string& productId) override;

private:
    using Result = SocialNetwork::Result;

    // The token, unless it has run out.
    std::optional<SocialNetwork::Token> LivingToken() const;
    void TakeUser(const SocialNetwork::Token& token);
    void OnLogin(const Result& result);
    void OnReauth(const Result& result);
    void Tell(UserLoginDispatcher::Event& event, const SDKError& error = {}) const;
    static std::vector<std::string> NamesOf(const std::vector<int>& permissions);
    static SDKError Cancelled(const char* text);
    static SDKError Failed(const std::string& text);

    SocialNetwork& network_;
    std::optional<UserInfo> m_UserInfo_;
    float m_LastTimeScale_ = 1;  // While the network covers the game.

    // ---- Spare: the game does without these ----

    void OnPermissionChange(const Result& result);
    void OnRefresh(const Result& result);
};
