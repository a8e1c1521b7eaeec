#include <gtest/gtest.h>

#include "engine/data/Preferences.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "network/account/AccountManager.h"
#include "network/account/FacebookManager.h"
#include "protocol/error_code.pb.h"
#include "scenes/TovelingDataUtils.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/resources/UserData.h"
#include "support/OnlineGame.h"
#include "support/OwnNetwork.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"

namespace {

using QuorraKit::Network::API::Protocol::FACEBOOK_AUTH_EXPIRE_ERROR;

// A guest on the title, where he can sign in.
class SignInTest : public OnlineGameTest {
protected:
    SignInTest() {
        // Opened before the consent is noted, so that the note goes into this folder.
        Preferences::Open(server->Folder() / "device");
        Preferences::SetInt("GDPR", 1);
        // The title has looked for its buttons before.
        UIManager::Instance().CloseWindow(UINameConst::UILogin, true);
        UIManager::Instance().OpenWindow(UINameConst::UILogin);
    }

    static bool HasSignedIn() { return AccountManager::Instance().HasBindFacebook(); }
    // The home counts as reached as soon as its main group has an instance.
    static bool IsHome() { return UIMainGroupController::Instance(); }

private:
    // Members are built before the constructor's body runs, so the title that is reopened there
    // already finds this network. It is also gone before the base class is taken down.
    OwnNetwork network_;
};

TEST_F(SignInTest, OnTheTitleLeadsHomeAtOnce) {
    const char* button = "ButtonGroup/LoginButtonGroup/FacebookButton";
    ASSERT_TRUE(Press(UINameConst::UILogin, button));
    ASSERT_TRUE(Press(OwnNetwork::question, "Root/BtnClose"));  // He has changed his mind,
    ASSERT_TRUE(Press(UINameConst::UILogin, button));
    // Closing the question is a change of mind and not a failure, so no notice may have come up by
    // the time he is asked again.
    EXPECT_FALSE(NoticeController::IsOpen());
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));  // and again.
    EXPECT_TRUE(Comes(IsHome));
    EXPECT_TRUE(HasSignedIn());
}

TEST_F(SignInTest, OnTheTitleFailsWithAWordAndHePlaysAllTheSame) {
    ASSERT_TRUE(Press(UINameConst::UILogin, "ButtonGroup/LoginButtonGroup/FacebookButton"));
    // The server vanishes while the question is open. The network can still name the player, but
    // nobody is left to accept him.
    server.reset();
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    ASSERT_TRUE(Comes([] { return NoticeController::IsOpen(); }));
    // The failure has to take the waiting state away too, or he could be told what happened and
    // still be stuck.
    EXPECT_FALSE(Global::IsUIWaiting());
    EXPECT_TRUE(UIManager::Instance().Back());
    ASSERT_TRUE(Press(UINameConst::UILogin, "ButtonGroup/PlayButton"));
    EXPECT_TRUE(Comes(IsHome));
    EXPECT_FALSE(HasSignedIn());
}

// He has signed in before, on a device that doesn't know him any more.
class SignInForPlayTest : public SignInTest {
protected:
    // The title is already open when this is written, so these tests need the id to be looked at
    // when Play is pressed and not when the window opens.
    SignInForPlayTest() { StorageManager::Instance().GetStorage<StorageCommon>()->FacebookId = "fox"; }

    static bool IsAsked() { return UIManager::Instance().GetOpenedWindowByPath(OwnNetwork::question); }
    static bool IsLoggedIn() { return AccountManager::Instance().HasLogin(); }
    static constexpr const char* play = "ButtonGroup/PlayButton";
};

TEST_F(SignInForPlayTest, GivesHimTheTimeThatHeNeeds) {
    ASSERT_TRUE(Press(UINameConst::UILogin, play));
    // Longer than the twenty seconds or so after which the title gives up on a silent server in
    // OnlineLoginTest. The time he takes to answer must not be counted like that.
    Play(25);
    ASSERT_TRUE(IsAsked());
    EXPECT_FALSE(Global::IsUIWaiting());
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    EXPECT_TRUE(Comes(IsHome));
    EXPECT_TRUE(IsLoggedIn());
}

TEST_F(SignInForPlayTest, HoldsNobodyWhenTheNetworkIsSilent) {
    LocalSocialNetwork::mood = SignInMood::IsSilent;
    ASSERT_TRUE(Press(UINameConst::UILogin, play));
    Play(25);
    EXPECT_FALSE(IsHome());
    // The first press has run out without leading home. The network is as silent as before, yet
    // the second press has to get him there.
    ASSERT_TRUE(Press(UINameConst::UILogin, play));
    EXPECT_TRUE(Comes(IsHome));
}

// The server doesn't take what his device still knows of him.
TEST_F(SignInForPlayTest, AsksAgainAfterANewPasswordButNeverWhileHePlays) {
    ASSERT_TRUE(Press(UINameConst::UILogin, play));
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    ASSERT_TRUE(Comes([] { return IsHome() && IsLoggedIn(); }));
    // Forgets the login while he is at home, so that a new one becomes necessary. That one meets
    // the refusal prepared in the next line, which is meant for a single CLogin; the sign-in at
    // the end gets a proper answer again.
    AccountManager::Instance().Clear();
    server->Misbehave({.code = FACEBOOK_AUTH_EXPIRE_ERROR}, 1, "CLogin");
    const auto isRefused = [] { return FacebookManager::Instance().IsSignInRefused(); };
    ASSERT_TRUE(Comes(isRefused, 60));
    // A whole minute after the refusal there is still no question: it waits for the title, where
    // Play brings it up below.
    Play(60);
    EXPECT_FALSE(IsAsked());

    TovelingDataUtils::Instance().BackToLogin();
    ASSERT_TRUE(Comes([] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILogin); }));
    Play(1);
    ASSERT_TRUE(Press(UINameConst::UILogin, play));
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    EXPECT_TRUE(Comes([] { return IsHome() && IsLoggedIn(); }));
    // A sign-in that succeeds also takes back the refusal, otherwise it would be held against him
    // later.
    EXPECT_FALSE(isRefused());
}

TEST_F(SignInTest, InTheSettingsBringsAPresent) {
    const char* button = "Root/ButtonGroupTop/FBButton";
    TapPlay();
    ASSERT_TRUE(Comes(IsHome));
    Play(1);
    UIManager::Instance().OpenWindow(UINameConst::Settings);
    ASSERT_TRUE(Press(UINameConst::Settings, button));
    // Counted when the question is already open but not yet answered, so the rise can be put down
    // to the sign-in.
    const int diamonds = UserData::Instance().GetRes(ResourceId::Diamond);
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    // The check does something too: each time it is asked it closes the letters. The count of
    // diamonds is captured by value and stays that from before the answer.
    const auto hasPresent = [=] {
        // His letters may have come up before it, and have their turn first.
        UIManager::Instance().CloseWindow(UINameConst::Mail);
        return UserData::Instance().GetRes(ResourceId::Diamond) > diamonds;
    };
    EXPECT_TRUE(Comes(hasPresent));
    EXPECT_TRUE(HasSignedIn());
    ASSERT_TRUE(Press(UINameConst::UIGetReward, ""));
    Play(1);
    UIManager::Instance().OpenWindow(UINameConst::Settings);
    // The button is still found in the newly opened window but is switched off, as there is
    // nothing left to sign in to.
    EXPECT_FALSE(
        UIManager::Instance().GetOpenedWindowByPath(UINameConst::Settings)->Owner().Find(button)->IsActive());
}

}  // namespace
