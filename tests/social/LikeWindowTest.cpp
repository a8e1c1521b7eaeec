/*
 * Checks both ways to be thanked for a like: a visit to the page brings diamonds, and signing in
 * brings energy. Both tests press the windows' own buttons and then look at the purse or the save.
 */
#include <gtest/gtest.h>

#include "config/tables/MainDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

using LikeWindowTest = LevelTest;

TEST_F(LikeWindowTest, WhoeverComesBackFromThePageIsThankedAtOnce) {
    ComeHome();
    const auto diamonds = [] { return UserData::Instance().GetRes(ResourceId::Diamond); };
    const int before = diamonds();
    UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::UILikeUs);
    Play(1);
    window->SimulateButtonClick("Root/LikeUsButton");
    Frame(60);  // The game stands still behind it.
    Play(1);
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILikeUs));
    // The bonus is read from the loaded table, so the test holds when its amount changes.
    EXPECT_EQ(diamonds(), before + MainDataConfigManager::Instance().GlobalConfig().LikeUsBonusDiamond);
}

TEST_F(LikeWindowTest, WhoHasSignedInIsThankedWithEnergy) {
    UIManager::Instance().OpenWindow("Common/FBLike");
    ASSERT_TRUE(Press("Common/FBLike", "FBLoginFirst/FirstButton"));
    // The reward doesn't come in the same frame as the click, so the test waits for its window
    // before it reads the save.
    EXPECT_TRUE(
        Comes([] { return UIManager::Instance().GetOpenedWindowByPath("Common/RewardNWInfinityEnergy"); }));
    EXPECT_TRUE(StorageManager::Instance().GetStorage<StorageTovel>()->LikeUsData.IsLiked);
}

}  // namespace
