/*
 * Plays the beach event from its window through its levels and back home. Open leads from home
 * into the first level, WinLevel ends a level as won without playing it, and Goes closes a window
 * once it can be tapped. The tests set the saved progress to the point that they need, then
 * compare the diamonds, the tiles and the window that comes up. Videos answers for the
 * advertisements, so a test decides whether one was watched.
 */
#include <gtest/gtest.h>

#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/EventHome.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr const char* reward = "SummerBeach/UISummerBeachGetReward";
constexpr int summer = 2;  // The season.

// Somebody at the beach, who wins its levels without tapping a tile.
class BeachWindowTest : public EventTest {
protected:
    BeachWindowTest() : EventTest({2027, 7, 1, 12}) {
        // There is none when the event is closed, so each test asserts it before using it.
        beach = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
    }

    static StorageActivitySummerBeach& Progress() {
        return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.SummerBeach;
    }
    static void Open() {
        ASSERT_TRUE(ComesToRest());
        ASSERT_TRUE(UIManager::Instance().OpenActivityWindow(ActivitySummerBeach::Window));
        ASSERT_TRUE(Press(ActivitySummerBeach::Window, "Root/ButtonPlayNow"));
    }
    static void WinLevel() {
        // A level must be ready before it can be won, and its type shows that the beach has
        // started it and not the usual way through the levels.
        ASSERT_TRUE(Comes(CanPlay));
        EXPECT_EQ(LevelDataModel::Instance().LevelActivityType, ActivityType::SummerBeach);
        const auto& season = *BattlePassSubSystem::Instance().GetBattlePassStorage(summer);
        // The record is held by reference, so the points must be copied before the win changes
        // them.
        const int stars = season.Exp;
        LevelDataModel::Instance().GameVictory();
        EXPECT_GT(season.Exp, stars) << "they count for the season as all others do";
    }
    // A tap counts once he has seen everything.
    static void Goes(const char* window) {
        ASSERT_TRUE(Comes([=] { return UIManager::Instance().GetOpenedWindowByPath(window); }));
        Play(3);
        ASSERT_TRUE(Press(window, ""));
    }

    Ref<ActivitySummerBeach> beach;
};

TEST_F(BeachWindowTest, ThreeWinsLeadOnAndTheLastOneHome) {
    ASSERT_TRUE(beach);
    Videos videos;
    Open();
    // The first two wins of a group each end in the reward window, and a tap there leads to the
    // next level.
    for (int win = 0; win < 2; ++win) {
        WinLevel();
        Goes(reward);
    }
    WinLevel();
    const auto diamonds = [] { return UserData::Instance().GetRes(ResourceId::Diamond); };
    const int before = diamonds();
    // The same button is pressed twice. A video that was broken off gives nothing and leaves the
    // offer open; the one watched to its end adds the diamonds.
    for (const bool isWatched : {false, true}) {
        ASSERT_TRUE(Press(reward, "Root/ButtonGroup/ButtonClaimMore"));
        videos.asked.back()(isWatched);
        EXPECT_EQ(diamonds(), isWatched ? before + beach->ClaimMoreDiamond() : before);
    }
    Goes(UINameConst::UIGetReward);
    EXPECT_TRUE(Comes(IsAtHome));
    auto& bag = InventorySubSystem::Instance();
    // Three levels won make one group, and a group is worth one tile of the set.
    EXPECT_EQ(bag.GetTileProgressText(beach->TileID()), "1/20");

    // The picture must be asked for before the tile is added, because afterwards the next one is
    // another.
    const Sprite* next = bag.GetTileGroupNextTile(beach->TileID());
    EXPECT_TRUE(next);
    bag.AddTileByTileGroup(1, beach->TileID(), -1, BiEventRovanti::ITEM_CHANGE_REASON_SUMMERBEACH);
    EXPECT_EQ(bag.GetTileGroupLastTile(beach->TileID()), next) << "he gets the one that he was shown";
}

TEST_F(BeachWindowTest, TheLastTileShowsTheWholeSet) {
    ASSERT_TRUE(beach);
    // Nineteen groups are done and index 2 is the third level of the twentieth, as counting starts
    // at 0. One more win completes the set of 20.
    Progress().SummerBeachPassedGroupCount = 19;
    Progress().SummerBeachCurGroupIndex = 2;
    Open();
    WinLevel();
    ASSERT_TRUE(Press("SummerBeach/UISummerBeachGetBigReward", "Root/ButtonPreview"));
    EXPECT_TRUE(Comes(IsAtHome));
    EXPECT_TRUE(beach->IsFinished());
}

TEST_F(BeachWindowTest, WhoHasLostTwiceInARowIsComfortedOnce) {
    ASSERT_TRUE(beach);
    const Videos videos;
    ASSERT_TRUE(ComesToRest());
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount += 3;  // Or it is too early.
    // Lost, won, lost: two defeats, but not in a row. Dropping the first and adding another makes
    // it won, lost, lost, and now he is comforted. The second question gets a no, though the
    // record is the same.
    for (const bool isWon : {false, true, false}) Progress().GroupRetRecord.Add(isWon);
    EXPECT_FALSE(beach->PopAtReturnHome());
    Progress().GroupRetRecord.RemoveAt(0);
    Progress().GroupRetRecord.Add(false);
    EXPECT_TRUE(beach->PopAtReturnHome());
    EXPECT_TRUE(Opened("SummerBeach/UIFailureConcern"));
    EXPECT_FALSE(beach->PopAtReturnHome());
}

}  // namespace
