/*
 * Plays the Valentine event in a running home: levels bring flowers, and flowers furnish its room.
 * The fixture starts on a day of the event, and the tests go through rooms, levels and windows as
 * a player does. They compare the purse, which changes at once, with the bar at the top, which
 * follows when things have flown in. Since much of this takes several frames, the tests wait for a
 * state with Comes() before they go on.
 */
#include "activity/valentine/ActivityValentine2022.h"

#include <gtest/gtest.h>

#include "activity/ActivitySubSystem.h"
#include "ads/formats/ActivityControlRow.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/EventHome.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIInterface.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UITransitionController.h"

namespace {

// The room of the event and the two places in it that the first test tries to buy.
constexpr int room = 903, rug = 4990301, stove = 4990302;

class ValentineTest : public EventTest {
protected:
    // The date is handed to the base, so it holds before the event is looked up. The event is null
    // when it is closed, and hence each test asserts it first.
    ValentineTest() : EventTest({2027, 2, 1, 12}) {
        event = ActivitySubSystem::Instance().GetActivity<ActivityValentine2022>();
    }
    // The room comes some frames after the call. A failed wait ends only this helper.
    void EnterRoom() {
        event->EnterRoom();
        ASSERT_TRUE(Comes([this] { return event->CurrentRoom() != nullptr; }));
    }
    // Whether the bar at the top shows it.
    static bool HasSlot(const std::string& name) {
        // There may be no bar at all, which counts as not shown.
        const auto* bar = CurrencyUtils::InsUi();
        return bar && bar->Owner().Find("Root/" + name)->IsActive();
    }
    static int Flowers() { return UserData::Instance().GetRes(ResourceId::ValentineFlower); }
    static bool Buy(int place) {
        return RoomManager::Instance().GetRoom(room)->PayAndBuyNode(
            place, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, {});
    }

    Ref<ActivityValentine2022> event;
};

TEST_F(ValentineTest, FlowersOfWonLevelsFurnishItsRoom) {
    ASSERT_TRUE(event);
    event->NormalLevelPassed(true);
    event->NormalLevelPassed(false);
    // The won level brought five, the lost one none.
    EXPECT_EQ(Flowers(), 5);
    EnterRoom();
    event->Change2ActivityMain();
    EXPECT_EQ(Flowers(), 45) << "the first visit brings forty";
    EXPECT_EQ(event->GetAffordableNode(), 1);
    EXPECT_TRUE(Buy(rug));
    // The rug has cost 40 of the 45, and a purchase that fails takes nothing from the 5 that are
    // left.
    EXPECT_FALSE(Buy(stove));
    EXPECT_EQ(Flowers(), 5);
}

TEST_F(ValentineTest, WhoLacksFlowersFindsMoreAndHearsThatEggsComeBack) {
    ASSERT_TRUE(event);
    EnterRoom();
    UIInterface::Instance().ShowLackResMsgBox(ResourceId::ValentineFlower, {});
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(event->event.Window("Gift")));
    // Flowers can be had now, so he is offered some. Eggs belong to another event, so he gets a
    // notice instead.
    EXPECT_FALSE(NoticeController::IsOpen());
    UIInterface::Instance().ShowLackResMsgBox(ResourceId::EasterEgg, {});
    EXPECT_TRUE(NoticeController::IsOpen());
}

// What lies over the reward lets its taps through, and goes with it.
TEST_F(ValentineTest, WhoPlaysFromItsRoomComesBackThereWithFlowers) {
    ASSERT_TRUE(event);
    EnterRoom();
    const std::string flowers = event->event.Window("GetRewardButton");
    const auto isThere = [&] { return UIManager::Instance().GetOpenedWindowByPath(flowers) != nullptr; };
    // The transition into the room has to be over before he can leave it for a level.
    ASSERT_TRUE(Comes([] { return !UITransitionController::CurInstance(); }));
    UIMainGroupController::PlayGame();
    ASSERT_TRUE(Comes(CanPlay));
    EXPECT_FALSE(event->CurrentRoom());
    LevelDataModel::Instance().GameVictory();
    // Forty from the first visit and five from the level. They are in the purse at victory, before
    // any window shows them.
    EXPECT_EQ(Flowers(), 45);
    ASSERT_TRUE(Comes(isThere));
    Play(2);
    ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, ""));
    ASSERT_TRUE(Comes([this] { return event->CurrentRoom() != nullptr; }));
    EXPECT_FALSE(isThere());
    // His coins count when they have flown in, though none are shown there otherwise.
    ASSERT_TRUE(Comes([] { return HasSlot("CoinValentineDayButton"); }));
    // Long enough for the coins to show their slot, too short for all of them to land. So the text
    // still lags behind the purse.
    Play(0.7f);
    EXPECT_TRUE(HasSlot("CoinButton"));
    EXPECT_LT(CurrencyUtils::InsUi()->GetText(TopCurrencyType::Coin)->Current(),
              UserData::Instance().GetRes(ResourceId::Coin));
}

// Flowers have the place of the coins there, and give it back at home.
TEST_F(ValentineTest, CoinsThatFlyIntoItsRoomDontLandOnTheFlowers) {
    ASSERT_TRUE(event);
    EnterRoom();
    const Store store;
    // Slots are compared by where they stand along the bar, since the coins may move there from
    // one place to another.
    const auto placeOf = [](const std::string& slot) {
        return CurrencyUtils::InsUi()->Owner().Find("Root/" + slot)->Rectangle()->Anchored().x;
    };
    ASSERT_TRUE(TapsOnUntil([] { return HasSlot("CoinValentineDayButton"); }));
    const float flowers = placeOf("CoinValentineDayButton");
    CurrencyUtils::flyRewardItem(ResourceId::Coin, Vec3{});
    Play(0.5f);
    ASSERT_TRUE(HasSlot("CoinButton"));
    EXPECT_NE(placeOf("CoinButton"), flowers);
    EXPECT_FALSE(HasSlot("ButtonMasterCard")) << "it would lie over them";
    using enum TopCurrencyType;
    // The bar as it is at home, without flowers: the coins are back in the very place that the
    // flowers had.
    CurrencyUtils::Show(Energy | Coin | Diamond, false, false, false);
    EXPECT_EQ(placeOf("CoinButton"), flowers);
}

// One that fails costs him nothing, not even the offer.
TEST_F(ValentineTest, AVideoBringsFlowersAndCoinsOnceMore) {
    ASSERT_TRUE(event);
    Videos videos;
    const auto coins = [] { return UserData::Instance().GetRes(ResourceId::Coin); };
    const int before = coins();
    Enter(10001);
    ASSERT_TRUE(Comes(CanPlay));
    LevelDataModel::Instance().GameVictory();
    EXPECT_EQ(Flowers(), 5);
    // What the level alone has paid. A watched video has to bring just this once more.
    const int won = coins() - before;
    // First the video fails and nothing changes. The button can then be pressed again, and the
    // second video, now the last one asked for, doubles both flowers and coins.
    for (const bool isWatched : {false, true}) {
        ASSERT_TRUE(Press(event->event.Window("GetRewardButton").c_str(), "Root/ButtonWatch"));
        videos.asked.back()(isWatched);
        EXPECT_EQ(Flowers(), isWatched ? 10 : 5);
        EXPECT_EQ(coins() - before, isWatched ? 2 * won : won);
    }
}

// By then he has given up another level, which brought none.
TEST_F(ValentineTest, ALateVideoBringsTheFlowersOfItsLevel) {
    ASSERT_TRUE(event);
    Videos videos;
    Enter(10001);
    ASSERT_TRUE(Comes(CanPlay));
    LevelDataModel::Instance().GameVictory();
    ASSERT_TRUE(Press(event->event.Window("GetRewardButton").c_str(), "Root/ButtonWatch"));
    // The same answer is called twice: at first as failed, which lets him play on, and after the
    // next level as watched.
    videos.asked.at(0)(false);
    ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
    ASSERT_TRUE(Comes(CanPlay));
    LevelDataModel::Instance().GameForceQuit();
    videos.asked.at(0)(true);
    // Five from the level and five from its video. Were the video to pay for the latest level, the
    // one he gave up, it would stay at five.
    EXPECT_EQ(Flowers(), 10);
}

// Neither now nor in the next year does anybody speak of flowers.
TEST_F(ValentineTest, WhoHasFurnishedItAllNeedsNoMore) {
    ASSERT_TRUE(event);
    EnterRoom();
    RoomManager::Instance().GetRoom(room)->DebugFinish();
    // The visit may have brought flowers already, so only a change from here on counts.
    const int flowers = Flowers();
    for (const int year : {2027, 2028}) {
        SCOPED_TRACE(year);
        SetDate({year, 2, 3, 12});
        const std::string begin = std::to_string(year) + "-1-28", end = std::to_string(year) + "-2-18";
        // The opening dates move to each year in turn, while the finished room stays as it is in
        // the save.
        ASSERT_TRUE(
            event->Init({.activity = 4, .open_time = begin, .end_time = end, .res_name = "ValentineDay"}));
        EXPECT_TRUE(event->IsRoomFinished());
        event->NormalLevelPassed(true);
        EXPECT_FALSE(event->GameRewardExtra({}));
        EXPECT_FALSE(event->PopAtReturnHome());
        // -1 stands for no interval, so no window comes up by itself.
        EXPECT_EQ(event->GetPopUpIntervalInSecond(), -1);
        EXPECT_EQ(Flowers(), flowers);
    }
}

}  // namespace
