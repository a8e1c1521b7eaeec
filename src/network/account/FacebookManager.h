#pragma once

#include <optional>

#include "framework/Manager.h"
#include "network/account/LoginQuestion.h"
#include "plugins/SocialNetwork.h"

// Somebody whom the player knows in the social network.
struct FacebookFriendInfoModel {
    std::string Id, Name, AvatarUrl;
    int AvatarHeight = 0, AvatarWidth = 0;
    bool Is_sihouette = false;
};
using FriendsCallback = Callback<const std::vector<FacebookFriendInfoModel>&>;

// The game's one way to the social network: there the player signs in, and has his friends. Without a network
// nobody is signed in, and whoever tries hears so.
class FacebookManager : public Manager<FacebookManager> {
public:
    bool IsLoggedIn() const;
    std::optional<UserInfo> GetUserInfo() const;
    // Whether nobody takes the player's sign-in any more, whatever its date says, as after a new password.
    // Who hears that notes it, and it holds until the player has signed in again.
    bool IsSignInRefused() const;
    void RefuseSignIn();
    // Whether the network doesn't know the player any more, though the game does: he has to sign in again.
    bool HasSignInExpired() const;
    // Let the player sign in, or confirm who he is. Each caller gets one answer: an error when a
    // newer one takes his place.
    void Login(UserLoginCallback callback);
    void ReauthFacebookToken(UserLoginCallback callback);
    // Whether he is being asked, and hasn't answered yet.
    bool IsAsking() const { return login_.IsOpen() || reauth_.IsOpen(); }

    // ---- The player's friends: FacebookManager.Friends.cpp ----

    // Gives those who play the game. Whatever goes wrong, there is an answer: nobody.
    void GetFBFriendInGame(FriendsCallback callback);
    // Makes sure that the player still allows the game to see them. The answer is 100 when he does, 1 when he
    // has just allowed it again, and 0 when he doesn't.
    void RequestFBData(Callback<int> callback);
    // Invites the first of these friends. Nobody waits for the answer.
    bool SendRequest(const std::vector<std::string>& facebookIds);

    // Whether only a changed password lets the game ask the player to sign in again, or each error of his
    // login.
    bool ReauthFacebookAccessTokenCareCode = true;

    void InitImmediately() override;

    // ---- Spare: the game does without these ----

    // Lets the player sign out. It answers as Login does.
    void LogOut(UserLoginCallback callback);
    // Gives those who could be invited to the game, as GetFBFriendInGame does.
    void GetFBFriendInvitable(FriendsCallback callback);
    // Each lets the player invite somebody, or show his friends something. False when the network can't.
    bool AppRequest(const std::string& message);
    bool MessangerShare(const std::string& linkUrl, const std::string& imageUrl, const std::string& pageId,
                        const std::string& title, const std::string& subTitle, const std::string& buttonText);
    bool FeedShare(const std::string& link, const std::string& linkName, const std::string& linkDescription,
                   const std::string& picture);

private:
    void FetchFriends(const std::string& path, FriendsCallback callback);
    void CheckGraphAPIError(const SocialNetwork::Result& result);
    static void LogAnswer(const SocialNetwork::Result& result);

    LoginQuestion login_{"login"}, logout_{"logout"}, reauth_{"reauth"};
};
