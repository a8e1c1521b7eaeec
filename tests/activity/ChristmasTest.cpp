#include <gtest/gtest.h>

#include <set>

#include "activity/ActivityDataManager.h"
#include "activity/christmas/ChristmasPlaces.h"
#include "engine/data/Resources.h"
#include "storage/records/StorageActivity.h"
#include "support/World.h"
#include "tilegame/progression/M3ConfigManager.h"

namespace {

class ChristmasTest : public WorldTest {
protected:
    // The game's own.
    static const Christmas2021Config& Rules() {
        Resources::SetFolder("build/pack.assets");
        M3ConfigManager::Instance().InitConfigs();
        ActivityDataManager::Instance().InitConfigs();
        return ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_christmas2021);
    }

    StorageActivityChristmas2021 saved;
    ChristmasPlaces places{Rules(), saved};
};

TEST_F(ChristmasTest, EachPlaceIsWonWithLevelsOfItsOwn) {
    std::set<int> played;
    int levels = 0;
    for (const int place : places.All()) {
        EXPECT_FALSE(places.IsWon(place));
        ASSERT_TRUE(places.Begin(place));
        for (int won = 0; won < places.LevelsOf(place); ++won, ++levels) {
            EXPECT_EQ(places.WonLevels(place), won);
            EXPECT_FALSE(places.IsWon(place));
            played.insert(places.NextLevel(place));
            places.Win(place);
        }
        EXPECT_TRUE(places.IsWon(place));
        EXPECT_EQ(places.NextLevel(place), 0);
    }
    EXPECT_EQ(places.All().size(), 10);
    EXPECT_EQ(levels, 19);
    EXPECT_EQ(played.size(), 19);
}

TEST_F(ChristmasTest, APlaceKeepsTheLevelsThatItHasBegunWith) {
    constexpr int stove = 4990202, table = 4990206;
    ASSERT_TRUE(places.Begin(table));
    const int first = places.NextLevel(table);
    ASSERT_TRUE(places.Begin(stove));
    EXPECT_NE(places.NextLevel(stove), first);
    ASSERT_TRUE(places.Begin(table));
    EXPECT_EQ(places.NextLevel(table), first);
    places.Win(table);
    EXPECT_EQ(places.NextLevel(table), first + 1);
}

}  // namespace
