#include <gtest/gtest.h>

#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "ads/formats/ActivityControlRow.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "storage/resources/UserData.h"
#include "support/EventHome.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr int room = 904, places = 8, effects = 9, prizes = 180;

// Eight days before Easter.
class EasterTest : public EventTest {
protected:
    EasterTest() : EventTest(2027, 3, 20) {
        event = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
    }

    static void GiveEggs(int eggs) { UserData::Instance().SetRes(ResourceId::EasterEgg, eggs); }
    static int Found() {
        const RoomData& data = RoomManager::Instance().GetRoom(room)->Data();
        int found = 0;
        for (const TableRoom_Node* node : data.GetAllNode()) found += data.IsNodeUnlocked(node->id) ? 1 : 0;
        return found;
    }
    static int Effects() {
        int owned = 0;
        for (int id = 1; id <= effects; ++id)
            owned += InventorySubSystem::Instance().IsTileEffectOwned(id) ? 1 : 0;
        return owned;
    }

    Ref<ActivityEaster2022> event;
};

TEST_F(EasterTest, LevelsBringEggsUntilTheDayHasEnough) {
    ASSERT_TRUE(event);
    std::string eggs;
    const auto win = [&] {
        event->NormalLevelPassed(true);
        eggs += std::to_string(event->Eggs()) + " ";
    };
    for (int i = 0; i < 5; ++i) win();
    EXPECT_EQ(eggs, "3 6 9 12 12 ");
    EXPECT_FALSE(event->PopBeforeRetry({})) << "a lost level brings none either";
    GoTo(2027, 3, 21);
    event->GiveLevelEgg(false);
    EXPECT_EQ(event->Eggs(), 13);
    // A clock that was ahead closes nothing.
    GoTo(2027, 4, 1);
    for (int i = 0; i < 4; ++i) win();
    GoTo(2027, 3, 22);
    EXPECT_TRUE(event->HasMoreEggToday());
}

TEST_F(EasterTest, EggsAreSmashedThreeAtATimeAndThenOneByOne) {
    ASSERT_TRUE(event);
    GiveEggs(7);
    std::string found;
    while (event->Eggs() > 0) found += std::to_string(event->SmashEggs().size());
    EXPECT_EQ(found, "331");
    EXPECT_TRUE(event->SmashEggs().empty());
}

TEST_F(EasterTest, EverythingIsFoundOnceAndLittleThingsAgain) {
    ASSERT_TRUE(event);
    EXPECT_EQ(CountPrizes(event->GetRewardList()), prizes);
    GiveEggs(prizes);
    int left = prizes;
    while (event->Eggs() > 0) {
        const auto rewards = event->SmashEggs();
        EXPECT_EQ(CountPrizes(event->GetRewardList()), left -= int(rewards.size()));
        for (std::size_t i = 1; i < rewards.size(); ++i)
            EXPECT_LE(rewards[i - 1].rtype == Easter2022EggReward::RewardType::Node,
                      rewards[i].rtype == Easter2022EggReward::RewardType::Node);
    }
    EXPECT_EQ(Found(), places);
    EXPECT_EQ(Effects(), effects);

    GiveEggs(3);
    event->SmashEggs();
    EXPECT_EQ(CountPrizes(event->GetRewardList()), prizes - places - effects - 3);

    // In the next year the room stands as he has left it.
    GoTo(2028, 4, 10);
    ActivityEaster2022 next;
    EXPECT_TRUE(
        next.Init({.activity = 5, .open_time = "2028-4-2", .end_time = "2028-4-23", .res_name = "Easter"}));
    EXPECT_EQ(Found(), places);
    EXPECT_EQ(CountPrizes(next.GetRewardList()), prizes - places - effects - 3);
}

// From the last tile to the next morning at home, each window once.
TEST_F(EasterTest, AWonLevelShowsItsEggsAndAtHomeTheyAreSmashed) {
    ASSERT_TRUE(event);
    Enter(10001);
    ASSERT_TRUE(Comes(CanPlay));
    ASSERT_TRUE(Win(10001));
    ASSERT_TRUE(
        Comes([] { return UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterGameReward"); }));
    Play(2);
    ASSERT_TRUE(Press("Easter/UIEasterGameReward", ""));
    Play(2);
    ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, ""));
    ASSERT_TRUE(Comes([] { return UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterSmashEgg"); }));
    Play(3);
    for (int tap = 0; tap < 4; ++tap) {
        ASSERT_TRUE(Press("Easter/UIEasterSmashEgg", ""));
        Play(2);
    }
    EXPECT_EQ(event->Eggs(), 0);
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterSmashEgg"));
}

}  // namespace
