#include "standins/LocalSocialNetwork.h"

#include <gmock/gmock.h>

#include "network/account/FacebookManager.h"
#include "plugins/FacebookSDKPlugin.h"
#include "plugins/SDK.h"
#include "scenes/SceneFsm.h"
#include "support/Levels.h"
#include "ui/UIManager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Mood = LocalSocialNetwork::Mood;

// The window whose presence shows that the player is being asked who he is.
constexpr const char* question = "Common/UISignIn";

// A player on the title, who is about to sign in.
class LocalSocialNetworkTest : public LevelTest {
protected:
    // The SDK keeps a bare pointer to a member of this test, so the destructor has to take it back
    // before the plugin is gone.
    LocalSocialNetworkTest() { SDK::Instance().loginService = &plugin; }
    ~LocalSocialNetworkTest() override { SDK::Instance().loginService = nullptr; }

    void SignIn() {
        FacebookManager::Instance().Login(
            [this](const std::string&, const std::optional<UserInfo>& user, const SDKError& error) {
                // The user is only looked at when there is no error, as he may be missing
                // otherwise.
                answers.push_back(error.err ? error.errmsg : user->userId);
            });
        Play(1);
    }
    static bool IsAsked() { return UIManager::Instance().GetOpenedWindowByPath(question); }

    // The order of these members matters: the network writes into calls and the plugin holds on to
    // the network, so each is built after what it uses and destroyed before it.
    std::vector<std::string> calls;
    LocalSocialNetwork network{[this](const std::string& call) { calls.push_back(call); }};
    FacebookSDKPlugin plugin{network};
    std::vector<std::string> answers;
};

TEST_F(LocalSocialNetworkTest, WhoHasSaidOnceWhoHeIsIsNotAskedAgain) {
    SignIn();
    EXPECT_THAT(answers, IsEmpty());
    // The face of the fox stands for the user "mia". The second sign-in gets the same id without a
    // window, until the logout forgets it.
    EXPECT_TRUE(Press(question, "Root/Faces/Fox"));
    EXPECT_TRUE(Comes([&] { return !answers.empty(); }));
    SignIn();
    EXPECT_THAT(answers, ElementsAre("mia", "mia"));
    EXPECT_FALSE(IsAsked());
    plugin.Logout();
    SignIn();
    EXPECT_TRUE(IsAsked());
    EXPECT_THAT(calls, IsEmpty()) << "it is told nothing about him";
}

TEST_F(LocalSocialNetworkTest, WhatTheGameSharesAndReportsCanBeRead) {
    network.Initialize({}, {});
    network.ShareLink("https://example.org", "My room", "", "room.jpg");
    plugin.LogAdEvent(AD_Type::RewardVideo, AD_Event_Type::Click);
    plugin.LogPurchaseEvent(4.99, "EUR", "diamonds");
    // The details are written in the order of their names, and an empty description is still
    // listed.
    EXPECT_THAT(calls, ElementsAre("FaceBook ShareLink description= link=https://example.org "
                                   "picture=room.jpg title=My room",
                                   "FaceBook LogEvent AdClick 1 ad_type=Rewarded",
                                   "FaceBook LogPurchase 4.99 EUR product_id=diamonds"));
}

TEST_F(LocalSocialNetworkTest, WhoeverLeavesHasNotSignedIn) {
    SignIn();
    EXPECT_TRUE(Press(question, "Root/BtnClose"));
    EXPECT_TRUE(Comes([&] { return answers.size() == 1; }));
    SignIn();
    // The window goes away with its scene without any button being pressed. That has to count as
    // leaving too, or the login would wait for ever.
    SceneFsm::Instance().ChangeScene(SceneType::Home, {});
    EXPECT_TRUE(Comes([&] { return answers.size() == 2; }));
    EXPECT_THAT(answers, ElementsAre("user canceled", "user canceled"));
}

TEST_F(LocalSocialNetworkTest, BehavesAsATestWantsIt) {
    for (const auto& [mood, answer] :
         {std::pair(Mood::Refuses, "user canceled"), {Mood::Fails, "the local network has a bad day"}}) {
        // The mood is set before each sign-in and decides the answer without any press by the
        // player.
        network.mood = mood;
        SignIn();
        EXPECT_THAT(answers, ElementsAre(answer));
        answers.clear();
    }
    network.mood = Mood::IsSilent;
    SignIn();
    EXPECT_THAT(answers, IsEmpty());
    // The silent network still holds the first question, so a second one brings the single answer
    // that somebody else has asked.
    SignIn();
    EXPECT_THAT(answers, ElementsAre("somebody else has asked"));
    EXPECT_FALSE(IsAsked());
}

// Like those of a real one, they come later.
TEST_F(LocalSocialNetworkTest, NobodyIsAnsweredInsideHisQuestion) {
    std::string told;
    network.Initialize([&] { told += "ready "; }, {});
    network.RequestApp("Come play",
                       [&](const SocialNetwork::Result& result) { told += result.error + "asked "; });
    network.ReauthorizeDataAccess([&] { told += "allowed "; });
    // Still empty after three calls: a caller may finish its own work before it hears anything.
    // The next frames bring the answers in the order of the questions, and a request that went
    // well has an empty error.
    EXPECT_EQ(told, "");
    Play(0.1f);
    EXPECT_EQ(told, "ready asked allowed ");
    // The refusal comes as the return value, but the attempt is written down all the same.
    EXPECT_FALSE(network.ShareMessage({{"link", "a"}})) << "it has no messenger";
    EXPECT_THAT(calls, ElementsAre("FaceBook RequestApp message=Come play", "FaceBook ShareMessage link=a"));
}

}  // namespace
