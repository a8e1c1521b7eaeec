/*
 * Checks how the places of the Christmas room are won with levels, first by the rules alone and
 * then in the running home. ChristmasPlaces gets the game's own table and an empty saved state;
 * Begin gives a place its levels, Win counts them, and NextLevel tells which one comes.
 * ChristmasRoomTest goes through the event instead, so the bells, the level that opens and the
 * room that can be furnished take part as well.
 */
#include <gtest/gtest.h>

#include <set>

#include "activity/ActivityDataManager.h"
#include "activity/ActivitySubSystem.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "engine/data/Resources.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "storage/records/StorageActivity.h"
#include "storage/resources/UserData.h"
#include "support/EventHome.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UIManager.h"

namespace {

class ChristmasTest : public WorldTest {
protected:
    // The game's own.
    static const Christmas2021Config& Rules() {
        // The pack must be set before the tables are read from it, and they must be read before a
        // row is asked for. All of it happens while the members of the test are being built.
        Resources::SetFolder("build/pack.assets");
        M3ConfigManager::Instance().InitConfigs();
        ActivityDataManager::Instance().InitConfigs();
        return ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_christmas2021);
    }

    // Stands before places, because members are built in this order and places is given it.
    StorageActivityChristmas2021 saved;
    ChristmasPlaces places{Rules(), saved};
};

TEST_F(ChristmasTest, EachPlaceIsWonWithLevelsOfItsOwn) {
    std::set<int> played;
    int levels = 0;
    for (const int place : places.All()) {
        EXPECT_FALSE(places.IsWon(place));
        ASSERT_TRUE(places.Begin(place));
        // Each place may have another number of levels. It counts as won after the last of them
        // and not earlier, and then 0 says that no level is left.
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
    // The set drops repeated levels. As many different ones as were played means that no two
    // places share a level.
    EXPECT_EQ(played.size(), 19);
}

TEST_F(ChristmasTest, APlaceKeepsTheLevelsThatItHasBegunWith) {
    constexpr int fireplace = 4990202, table = 4990206;
    // The table is begun first here and takes its levels before the fireplace, which must then get
    // others. Beginning it a second time deals nothing new.
    ASSERT_TRUE(places.Begin(table));
    const int first = places.NextLevel(table);
    ASSERT_TRUE(places.Begin(fireplace));
    EXPECT_NE(places.NextLevel(fireplace), first);
    ASSERT_TRUE(places.Begin(table));
    EXPECT_EQ(places.NextLevel(table), first);
    places.Win(table);
    // The levels of a place follow one another, so a win moves on by one.
    EXPECT_EQ(places.NextLevel(table), first + 1);
}

// ---- At home, and in his levels ----

class ChristmasRoomTest : public EventTest {
protected:
    ChristmasRoomTest() : EventTest({2026, 12, 10, 12}) {
        event = ActivitySubSystem::Instance().GetActivity<ActivityChristmas2021>();
    }
    void EnterRoom() {
        event->EnterRoom();
        // The room alone isn't enough: the main screen must be free as well before a place can be
        // played.
        ASSERT_TRUE(
            Comes([this] { return event->CurrentRoom() && UIMainGroupController::Instance()->CanStart(); }));
    }
    static int Bells() { return UserData::Instance().GetRes(ResourceId::ChristmastBell); }

    Ref<ActivityChristmas2021> event;
};

TEST_F(ChristmasRoomTest, EachTryCostsABellAndNoEnergy) {
    constexpr int tree = 4990201, fireplace = 4990202;
    ASSERT_TRUE(event);
    EnterRoom();
    // He has three bells at his first visit, so nothing needs to be added for the tries.
    EXPECT_EQ(Bells(), 3);
    EXPECT_TRUE(event->CurrentRoom()->CanBuyNode(tree)) << "it is a present";

    // Both taps come before the level is there. The bell is paid when it opens, and only one level
    // opens.
    event->PlayNode(fireplace);
    event->PlayNode(fireplace);
    EXPECT_EQ(Bells(), 3) << "he hasn't seen the level yet";
    ASSERT_TRUE(Comes(CanPlay));
    EXPECT_EQ(Bells(), 2) << "a second tap costs nothing";
    EXPECT_TRUE(event->Change2ActivityLevel());
    // A lost level leaves the count of the place at 0. Two wins are then needed until nothing is
    // left to play on, and the fireplace can be had in the room.
    event->ActivityLevelPassed(false);
    EXPECT_EQ(event->Places().WonLevels(fireplace), 0);
    event->ActivityLevelPassed(true);
    EXPECT_TRUE(event->CanPlayOn());
    event->ActivityLevelPassed(true);
    EXPECT_FALSE(event->CanPlayOn()) << "no level is left there";
    EXPECT_FALSE(event->Change2ActivityLevel());
    EXPECT_TRUE(RoomManager::Instance().GetRoom(event->GetActivityRoomID())->CanBuyNode(fireplace));
}

TEST_F(ChristmasRoomTest, TheDoorLeadsOutIntoTheSnow) {
    ASSERT_TRUE(event);
    EnterRoom();
    const Room& cabin = *event->CurrentRoom();
    // The places are points of the room and are turned into points of the screen for each tap. The
    // first one keeps him inside on layer 0, the second is the door and takes him to layer 5.
    for (const auto& [place, layer] : {std::pair(Vec2{-400, 300}, 0), {Vec2{665, 91}, 5}}) {
        Play(1);
        UIManager::Instance().DropPopups();  // There is news for him.
        Tap(cabin.ToScreen(place));
        Play(2);
        EXPECT_EQ(cabin.CurHostLayer(), layer);
    }
}

}  // namespace
