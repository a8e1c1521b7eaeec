/*
 * Checks what moves at home to catch the player's eye: the sofa's bubble or the button that starts
 * a level, and that a bubble stays hidden under another window. The fixture goes from the login
 * window to the home and plays a second. The tests then read animator states and active flags
 * straight from the opened windows, so a window has to be open before a helper looks into it.
 */
#include <gtest/gtest.h>

#include "deco/decorating/UIDecorationMainController.h"
#include "engine/time/Animator.h"
#include "storage/resources/CoinModel.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// What moves at home to invite the player.
class InvitationTest : public LevelTest {
protected:
    InvitationTest() {
        Press(UINameConst::UILogin, "ButtonGroup/PlayButton");
        Comes(IsAtHome);
        Play(1);
    }

    static std::string StateOf(const char* window, const char* button) {
        const auto* animator =
            UIManager::Instance().GetOpenedWindowByPath(window)->Owner().GetAt<Animator>(button);
        return std::string(animator->Current());
    }
    static std::string Sofa() {
        return StateOf(UINameConst::UIDecorationMain, "ScreenOrigin/FurniturePointButton_400101/PlaceBg");
    }
    static std::string PlayButton() {
        return StateOf(UINameConst::UIMainGroup, "Root/Bottom/MsgUI/BtnNextGoToLevel");
    }
};

TEST_F(InvitationTest, APieceThatCanBePaidForComesBeforePlaying) {
    // The two animators spell their states differently, the bubble in small letters and the button
    // with a capital, so the case in the expected text matters.
    EXPECT_EQ(Sofa() + " " + PlayButton(), "invite Rest");
    // With 99 coins the sofa can't be paid for any more, so both states have to swap once the
    // bubbles are updated.
    CoinModel::Instance().SetCoin(99, true);
    UIDecorationMainController::UpdateBubbles();
    EXPECT_EQ(Sofa() + " " + PlayButton(), "rest Invite");
}

// The window may change its size while another one lies over the room.
TEST_F(InvitationTest, NoBubbleComesUpBehindAWindow) {
    // The reference is used until the end of the test, so the room's window has to stay open
    // beneath Settings.
    const SceneObject& sofa = *UIManager::Instance()
                                   .GetOpenedWindowByPath(UINameConst::UIDecorationMain)
                                   ->Owner()
                                   .Find("ScreenOrigin/FurniturePointButton_400101");
    EXPECT_TRUE(sofa.IsActive());
    UIManager::Instance().OpenWindow(UINameConst::Settings);
    Play(1);
    Resize(1000, 500);
    Play(0.2f);
    EXPECT_FALSE(sofa.IsActive());
    UIManager::Instance().CloseWindow(UINameConst::Settings, true);
    Play(1);
    EXPECT_TRUE(sofa.IsActive());
}

}  // namespace
