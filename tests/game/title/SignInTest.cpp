#include <gtest/gtest.h>

#include "engine/data/Preferences.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "network/account/AccountManager.h"
#include "storage/resources/UserData.h"
#include "support/OnlineGame.h"
#include "support/OwnNetwork.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"

namespace {

// A guest on the title, where he can sign in.
class SignInTest : public OnlineGameTest {
protected:
    SignInTest() {
        Preferences::Open(server->Folder() / "device");
        Preferences::SetInt("GDPR", 1);
        // The title has looked for its buttons before.
        UIManager::Instance().CloseWindow(UINameConst::UILogin, true);
        UIManager::Instance().OpenWindow(UINameConst::UILogin);
    }

    static bool HasSignedIn() { return AccountManager::Instance().HasBindFacebook(); }
    static bool IsHome() { return UIMainGroupController::Instance(); }

private:
    OwnNetwork network_;
};

TEST_F(SignInTest, OnTheTitleLeadsHomeAtOnce) {
    const char* button = "ButtonGroup/LoginButtonGroup/FacebookButton";
    ASSERT_TRUE(Press(UINameConst::UILogin, button));
    ASSERT_TRUE(Press(OwnNetwork::question, "Root/BtnClose"));  // He has changed his mind,
    ASSERT_TRUE(Press(UINameConst::UILogin, button));
    EXPECT_FALSE(NoticeController::IsOpen());
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));  // and again.
    EXPECT_TRUE(Comes(IsHome));
    EXPECT_TRUE(HasSignedIn());
}

TEST_F(SignInTest, OnTheTitleFailsWithAWordAndHePlaysAllTheSame) {
    ASSERT_TRUE(Press(UINameConst::UILogin, "ButtonGroup/LoginButtonGroup/FacebookButton"));
    server.reset();
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    ASSERT_TRUE(Comes([] { return NoticeController::IsOpen(); }));
    EXPECT_FALSE(Global::IsUIWaiting());
    EXPECT_TRUE(UIManager::Instance().Back());
    ASSERT_TRUE(Press(UINameConst::UILogin, "ButtonGroup/PlayButton"));
    EXPECT_TRUE(Comes(IsHome));
    EXPECT_FALSE(HasSignedIn());
}

TEST_F(SignInTest, InTheSettingsBringsAPresent) {
    const char* button = "Root/ButtonGroupTop/FBButton";
    TapPlay();
    ASSERT_TRUE(Comes(IsHome));
    Play(1);
    UIManager::Instance().OpenWindow(UINameConst::Settings);
    ASSERT_TRUE(Press(UINameConst::Settings, button));
    const int diamonds = UserData::Instance().GetRes(ResourceId::Diamond);
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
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
    EXPECT_FALSE(
        UIManager::Instance().GetOpenedWindowByPath(UINameConst::Settings)->Owner().Find(button)->IsActive());
}

}  // namespace
