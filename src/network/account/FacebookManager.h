#pragma once

#include <optional>

#include "framework/Manager.h"
#include "plugins/IUserLogin.h"

// The game's one way to the social network: there the player signs in, and has his friends. Without a network
// nobody is signed in, and whoever tries hears so.
class FacebookManager : public Manager<FacebookManager> {
public:
    bool IsLoggedIn() const;
    std::optional<UserInfo> GetUserInfo() const;
    // Let the player sign in, sign out, or confirm who he is. Each caller gets one answer: an error when a
    // newer one takes his place.
    void Login(UserLoginCallback callback);
    void LogOut(UserLoginCallback callback);
    void ReauthFacebookToken(UserLoginCallback callback);

    void InitImmediately() override;

private:
    // Who waits for the answer to one kind of question.
    struct Question {
        const char* name;
        UserLoginCallback waiting;
    };
    // Lets him wait, unless there is nobody to ask.
    bool Ask(Question& question, UserLoginCallback callback);
    void Hear(UserLoginDispatcher::Event& event, Question& question);
    static void Answer(Question& question, const std::string& pluginId, const std::optional<UserInfo>& user,
                       const SDKError& error);

    Question login_{"login"}, logout_{"logout"}, reauth_{"reauth"};
};
