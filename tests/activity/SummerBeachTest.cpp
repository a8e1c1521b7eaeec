/*
 * Checks the rules of the beach event against the game's own tables, with no window open. Three
 * wins in a row bring a tile and close the beach, and three other wins open it again. The tests
 * begin a summer, play strings of wins and losses, and compare the tiles in the bag, the coins and
 * the saved counters. The last fixture kills the game at work and looks whether the save still
 * adds up.
 */
#include <gmock/gmock.h>

#include <chrono>

#include "activity/ActivityDataManager.h"
#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "ads/AdSubSystem.h"
#include "ads/formats/ActivityControlRow.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/ui/Image.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Kills.h"
#include "support/PackedWorld.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"

namespace {

// The set whose progress the bag tells as "1/20": each completed group brings one of its tiles, so
// there are as many groups as tiles.
constexpr int set = 100301, groups = 20;

// Plays by the game's own tables, without any window.
class SummerBeachTest : public SaveTest {
protected:
    SummerBeachTest() {
        // The folder comes first, as the tables are read from it. The beach itself is built before
        // this body runs, so it takes part only once Begin() has called Init.
        Resources::SetFolder("build/pack.assets");
        files["Settings/AtlasConfigController"] = ReadWhole("build/pack/Settings/AtlasConfigController.json");
        MainDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        M3ConfigManager::Instance().InitConfigs();
        ActivityDataManager::Instance().InitConfigs();
        Restart();
        SetDate({2027, 7, 1});
    }

    // Only the year differs between two openings, which is how the tests tell one summer from the
    // next.
    static ActivityControlDataJson Opening(int year) {
        const std::string begin = std::to_string(year) + "-6-21", end = std::to_string(year) + "-8-15";
        return {.activity = 1, .open_time = begin, .end_time = end, .res_name = "SummerBeach"};
    }
    // Coins start at 0, so that Coins() is just what the wins have paid. A failed ASSERT leaves
    // this helper only, and the test that called it goes on.
    void Begin(int year = 2027) {
        CoinModel::Instance().SetCoin(0, false);
        ASSERT_TRUE(beach.Init(Opening(year)));
    }
    // "WWLO": levels of the event that are won and lost, and other wins.
    void Play(const std::string& levels) {
        // Whatever is neither 'O' nor 'W' counts as a lost level of the event.
        for (const char level : levels)
            level == 'O' ? beach.NormalLevelPassed(true) : beach.ActivityLevelPassed(level == 'W');
    }
    std::string Tiles() const { return bag.GetTileProgressText(set); }
    static int Coins() { return CoinModel::Instance().CoinNumber(); }
    static StorageActivitySummerBeach& Saved() {
        return Manager().GetStorage<StorageMain>()->ActivityData.SummerBeach;
    }

    // Declared ahead of the beach, so that they are there before it is built and until after it is
    // gone.
    Global<InGameLevelSubSystem> levels;
    Global<UserData> purse;
    Global<AdSubSystem> ads;
    Global<InventorySubSystem> bag;
    ActivitySummerBeach beach;
};

TEST_F(SummerBeachTest, ThreeWinsInARowBringATile) {
    Begin();
    // Each step goes on from the one before. The third W brings the tile and closes the beach, two
    // other wins are too few to open it, and the third leads to 23004, the first level of the
    // second group. A loss after two wins closes it as well, without a tile, and the group then
    // starts again at 23004.
    const struct {
        const char* played;
        const char* tiles;
        int nextLevel;  // 0: the beach is closed.
    } steps[] = {{"", "0/20", 23001},  {"W", "0/20", 23002}, {"W", "0/20", 23003},
                 {"W", "1/20", 0},     {"OO", "1/20", 0},    {"O", "1/20", 23004},
                 {"O", "1/20", 23004}, {"WWL", "1/20", 0},   {"OOO", "1/20", 23004}};
    for (const auto& [played, tiles, nextLevel] : steps) {
        SCOPED_TRACE(played);
        Play(played);
        EXPECT_EQ(Tiles(), tiles);
        EXPECT_EQ(beach.Change2ActivityLevel(), nextLevel != 0);
        if (nextLevel) EXPECT_EQ(beach.GetCurActivityLevelID(), nextLevel);
    }
    // Five levels of the event were won, three in the first group and two before the loss. Neither
    // the lost one nor the other wins pay.
    EXPECT_EQ(Coins(), 5 * 20);
}

// A server's table may say nothing of it.
TEST_F(SummerBeachTest, AWinCountsWhateverItBrings) {
    Begin();
    for (const std::string rewards : {"", "201,many"}) {
        files["ActivityConfig/activitydata"] =
            R"({"summerbeach": [{"levelGroup": 5, "enterWinNumber": 3, "tileReward": 100301,
                                 "levelPassRewards": ")" +
            rewards + R"("}]})";
        // Reads the tables again, now with the one written above in place of the game's own.
        ActivityDataManager::Instance().InitConfigs();
        Play("W");
        // Only the amount that is no number is reported. An empty list of rewards passes without a
        // word.
        if (!rewards.empty()) Forgive(testing::HasSubstr("levelPassRewards: \"many\" is no whole number"));
    }
    EXPECT_EQ(Saved().SummerBeachCurGroupIndex, 2);
    EXPECT_EQ(Coins(), 0);
}

// The bar below the next tile, for whoever is about to give up the level that he plays.
TEST_F(SummerBeachTest, OnlyLevelsThatAreWonCountAsShells) {
    Begin();
    SceneObject* part = &SceneObject::Make("Dialog");
    SceneObject& dialog = *part;
    // Each object becomes the child of the one before, which gives the path UIBox2/Tile/box/Image
    // that the handler fills.
    for (const char* name : {"UIBox2", "Tile", "box", "Image"}) part = &SceneObject::Make(name, part);
    const Image& bar = part->Add<Image>();
    // The bar is looked at before each win, so it shows 0, 1 and 2 wins out of 3.
    for (const float share : {0.0f, 1 / 3.0f, 2 / 3.0f}) {
        beach.GetReviveDialogChangeHandler()(dialog);
        EXPECT_FLOAT_EQ(bar.filled, share);
        Play("W");
    }
}

TEST_F(SummerBeachTest, TwentyTilesAreTheEndUntilTheNextSummer) {
    Begin();
    for (int group = 1; group < groups; ++group) Play("WWWOOO");
    // Nineteen groups of three levels are behind him: 23001 + 19 * 3 = 23058.
    EXPECT_EQ(beach.GetCurActivityLevelID(), 23058);
    Play("WWW");
    EXPECT_TRUE(bag.IsTileDone(set));
    EXPECT_TRUE(beach.LastWin().isLast);
    EXPECT_FALSE(beach.IsFinished()) << "he has still to see it";
    // After any other group these three wins would open the beach again.
    Play("OOO");
    EXPECT_FALSE(beach.Change2ActivityLevel());
    // The game ends before he has.
    EXPECT_FALSE(beach.Init(Opening(2027)));
    EXPECT_TRUE(beach.IsFinished());

    ASSERT_TRUE(beach.Init(Opening(2028)));
    EXPECT_EQ(beach.GetCurActivityLevelID(), 23001);
    // The new summer counts from its first level, but the bag still holds all twenty tiles, so the
    // group has to pay in something else.
    const int diamonds = purse.GetRes(ResourceId::Diamond);
    Play("WWW");
    EXPECT_GT(purse.GetRes(ResourceId::Diamond), diamonds) << "he has all tiles from last year";
}

TEST_F(SummerBeachTest, ASummerGoesOnWhereItWasWhateverTheClockHasSaid) {
    Begin();
    Play("WWWOOOWW");
    // One group and two wins: 23001 + 3 + 2 = 23006.
    const int level = beach.GetCurActivityLevelID();
    for (const int wrong : {2028, 2029, 2020}) {
        ASSERT_TRUE(beach.Init(Opening(wrong)));
        EXPECT_NE(beach.GetCurActivityLevelID(), level);
        // A win in a wrong year must count for that year alone. Were it added to 2027, the group
        // there would be complete too early.
        Play("W");
    }
    ASSERT_TRUE(beach.Init(Opening(2027)));
    EXPECT_EQ(beach.GetCurActivityLevelID(), level);
    Play("W");
    EXPECT_EQ(Tiles(), "2/20");
}

TEST_F(SummerBeachTest, WinsThatAnOlderGameHasNotPaidCountAsAGroup) {
    Begin();
    // Written by hand: three wins in a row, but no tile for them. Init makes up for it, and the
    // beach closes as it does after any third win.
    Saved().SummerBeachCurGroupIndex = 3;
    ASSERT_TRUE(beach.Init(Opening(2027)));
    EXPECT_EQ(Tiles(), "1/20");
    EXPECT_FALSE(beach.Change2ActivityLevel());
}

// ---- A player whose game is killed in the middle of it ----

class SummerBeachKillTest : public SummerBeachTest, public testing::WithParamInterface<int> {
protected:
    // Each won level has paid, and each group has its tile.
    void Check() {
        // Starting again first means that only what has reached the save is checked.
        Restart();
        const int won = Saved().SummerBeachPassedGroupCount;
        // The index can lie below zero, which here means no win in a row.
        const int inRow = std::max<int>(Saved().SummerBeachCurGroupIndex, 0);
        EXPECT_EQ(Tiles(), std::to_string(won) + "/20");
        // With two groups and one more win that is (3 * 2 + 1) * 20 = 140 coins.
        EXPECT_EQ(Coins(), (3 * won + inRow) * 20);
        if (won == groups) Preferences::DeleteAll();  // The next one has something to win again.
    }
};

TEST_P(SummerBeachKillTest, NoWinIsTornApart) {
    // Begin() would not do here, as it sets the coins to 0 while Check() counts those of all games
    // so far.
    const auto begin = [this] {
        Restart();
        beach.Init(Opening(2027));
    };
    // Plays whatever is open and never loses, for a lost level would break the sum in Check().
    const auto play = [this] { Play(beach.Change2ActivityLevel() ? "W" : "O"); };
    KillGames(GetParam(), begin, play, [this] { Check(); });
}
INSTANTIATE_TEST_SUITE_P(Players, SummerBeachKillTest, testing::Range(0, 4));

}  // namespace
