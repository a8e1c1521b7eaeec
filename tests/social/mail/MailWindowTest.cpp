/*
 * Checks the mail window at home, from the first letter to the moment it closes. The test sends
 * two letters through MailModel, reads texts, pictures and presents from the scene, and claims
 * with the same button a player would tap. After each claim it plays on for a while, so that the
 * window can change.
 */
#include <gtest/gtest.h>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Figure.h"
#include "engine/draw/Label.h"
#include "engine/ui/Image.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/tables/HomeDataConfigManager.h"
#include "social/mail/MailModel.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The real postcards, at home.
class MailWindowTest : public LevelTest {
protected:
    MailWindowTest() { ComeHome(); }

    static UIWindow* Window() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::Mail); }
    // The window has to be open and the path has to exist, since both are used without a check.
    static const SceneObject& Find(const std::string& path) {
        return *Window()->Owner().Find("Root/" + path);
    }
    static std::string Words(const std::string& path) { return Find(path).Get<Label>()->text; }
    static void Take() { Window()->SimulateButtonClick("Root/MailItem/RightGroup/ButtonClaim"); }
};

TEST_F(MailWindowTest, ShowsOneLetterAfterTheOther) {
    const auto rows = HomeDataConfigManager::Instance().GetRoomNodesRewards(4001);
    MailModel::Instance().SendRoomNodeRewardMail({rows.at(0), rows.at(1)});
    const int coins = UserData::Instance().GetRes(ResourceId::Coin);
    UIManager::Instance().OpenWindow(UINameConst::Mail);
    Play(1);
    EXPECT_EQ(Words("MailItem/RightGroup/Title"), "Hello from next door");
    EXPECT_EQ(Words("MailItem/RightGroup/RewardUI/RewardItem1/PropsCount"), "×100");
    EXPECT_TRUE(Find("MailItem/RightGroup/RewardUI/RewardItem2").IsActive());
    EXPECT_FALSE(Find("MailItem/RightGroup/RewardUI/RewardItem3").IsActive());
    EXPECT_EQ(Words("TapButton/Text"), "1 / 2");
    EXPECT_EQ(Find("MailItem/LeftGroup/IconBg/Image").Get<Image>()->sprite.name, "card");
    // The reference is kept over the change of letters, as the window uses the same place for each
    // writer. There has to be one figure before and after.
    const SceneObject& writer = Find("MailItem/LeftGroup/IconBg/PersonMask/Person");
    EXPECT_EQ(writer.GetAll<Figure>().size(), 1u);

    Take();
    Play(1);
    EXPECT_EQ(Words("MailItem/RightGroup/Title"), "Time for guests");
    // The total stays at 2 although the first letter has left the list: the window counts on from
    // where it began.
    EXPECT_EQ(Words("TapButton/Text"), "2 / 2");
    EXPECT_EQ(writer.GetAll<Figure>().size(), 1u) << "the one before has left";
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Coin), coins + 100);
    Take();
    Play(1);
    // The last claim closes the window by itself. Both letters are kept in the inventory, and the
    // buttons of the home are back.
    EXPECT_FALSE(Window());
    EXPECT_EQ(InventorySubSystem::Instance().GetAllLetters().size(), 2u);
    EXPECT_TRUE(UIMainGroupController::Instance()->isBtnsShowed());
}

}  // namespace
