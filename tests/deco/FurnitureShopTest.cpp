/*
 * Tests what a furniture purchase gives the player, on two levels. The first fixture hands
 * finished purchases straight to the delivery, in a small home made for the test, and reads the
 * state of the places and the diamonds. The second taps through the real windows with a store that
 * answers when the test tells it to, so a purchase can be refused or paid late.
 */
#include "deco/furnitureshop/FurnitureShop.h"

#include <gmock/gmock.h>

#include "deco/furnitureshop/UIFurnitureGetRewardController.h"
#include "engine/draw/Label.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/Reward.h"
#include "support/Levels.h"
#include "support/Rooms.h"
#include "support/Saves.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Room 1 sells its second place; room 2 is still to come.
class FurnitureSaleTest : public SaveTest {
protected:
    // Members are built before this body runs, so the small home exists by the time the save is
    // started and the room storage is set up.
    FurnitureSaleTest() {
        Start();
        RoomManager::Instance().InitStorage();
    }

    SmallHome home{{{400101, R"("node_Constraint": [0])"}, {400102, R"("node_Constraint": [-7])"}}};
};

TEST_F(FurnitureSaleTest, GivesThePlaceWhereverThePlayerIs) {
    // Each call delivers the same offer again, 100 diamonds included, so the diamonds tell how
    // many deliveries went through: 100, 200, then 300.
    const auto buy = [] { FurnitureShop::Deliver({1, 400102, {RewardOf(ResourceId::Diamond, 100)}}); };
    const auto diamonds = [] { return DiamondModel::Instance().DiamondNumber(); };
    EXPECT_EQ(SmallHome::State(400102), "Lock");
    buy();  // On the title.
    QuorraKit::Network::API::Protocol::BiEventRovanti report;
    // Read before the next delivery, because only now is the last waiting event certain to be the
    // one of this purchase.
    ASSERT_TRUE(report.ParseFromString(BIManager::Instance().WaitingEvents().back()->payload()));
    const auto& event = report.game_event();
    EXPECT_EQ(event.data1() + " " + event.data2() + " " + event.data3(), "400102 1 4001");
    buy();
    EXPECT_EQ(SmallHome::State(400102), "Unlock");
    // Two deliveries of 100 each. The place can be opened only once, but the diamonds come with
    // each payment.
    EXPECT_EQ(diamonds(), 200) << "he has paid twice";

    Room& room = SmallHome::Enter();
    EXPECT_TRUE(room.PayAndBuyNode(400102, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, {}))
        << "it costs nothing";
    // A third delivery, now for a furnished place: the piece stays as it is and only the diamonds
    // grow.
    buy();
    EXPECT_EQ(SmallHome::State(400102), "Own 400102_1#a") << "what stands there stays";
    EXPECT_EQ(diamonds(), 300);
}

TEST_F(FurnitureSaleTest, APlaceInARoomThatIsStillToComeWaitsThere) {
    SmallHome::Enter();
    // The sale must not unlock the room by itself. It is remembered, and the place can be bought
    // as soon as the room is unlocked.
    FurnitureShop::Deliver({2, 400201, {}});
    EXPECT_FALSE(RoomManager::Instance().IsRoomUnlocked(2));
    RoomManager::Instance().UnLockRoom(2);
    EXPECT_TRUE(SmallHome::Enter(2).CanBuyNode(400201));
}

TEST_F(FurnitureSaleTest, TablesThatDontKnowTheRoomCostHimNothingElse) {
    constexpr int unknown = 9;
    // Room 9 is in no table. The delivery complains about it three times, yet the 100 diamonds
    // still arrive.
    FurnitureShop::Deliver({unknown, 400901, {RewardOf(ResourceId::Diamond, 100)}});
    Forgive("a present failed: the tables don't know this room");
    Forgive(testing::EndsWith("for 9"));
    Forgive(testing::EndsWith("for room 9"));
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 100);
}

// The real living room, with a store. Its shop sells one place.
class FurnitureShopTest : public LevelTest {
protected:
    FurnitureShopTest() { ComeHome(); }

    // Waits for the window first and returns false if it doesn't come, so a caller can stop there
    // instead of tapping on nothing.
    static bool Tap(const char* window, const char* button) {
        if (!Comes([&] { return Opened(window) != nullptr; })) return false;
        Opened(window)->SimulateButtonClick(button);
        return true;
    }
    static bool OpenAndBuy() {
        UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
        Play(1);
        return Tap(UINameConst::UIFurnitureShop,
                   "Root/UI/Scroll View/Viewport/Content/ShopFurnitureBigItemGroup/"
                   "ShopFurnitureBigItem/ButtonGroup/ButtonBuy");
    }
    // A bubble that is missing and one that is switched off both count as none. The decoration
    // window itself has to be open, as it is used without a check.
    static bool HasBubble(int place) {
        const SceneObject* bubble = Opened(UINameConst::UIDecorationMain)
                                        ->Owner()
                                        .Find("ScreenOrigin/FurniturePointButton_" + std::to_string(place));
        return bubble && bubble->IsActive();
    }
    static bool IsOpen(int place) {
        return RoomManager::Instance().CurrentInRoom()->Data().IsNodeUnlocked(place);
    }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }

    static constexpr int music = 400112;
    Store store;
};

TEST_F(FurnitureShopTest, APurchaseOpensThePlaceWhereHeChooses) {
    const int before = Diamonds();
    ASSERT_TRUE(OpenAndBuy());
    // The store refuses: the place stays closed, and no bubble appears even after the shop has
    // gone.
    store.answer(false, store.asked.back());
    EXPECT_FALSE(IsOpen(music));
    Tap(UINameConst::UIFurnitureShop, "Root/ButtonClose");
    Play(1);
    EXPECT_FALSE(HasBubble(music));

    ASSERT_TRUE(OpenAndBuy());
    store.answer(true, store.asked.back());
    EXPECT_TRUE(IsOpen(music));
    // Counted from what he had before, since this home need not begin at zero.
    EXPECT_EQ(Diamonds(), before + 100);
    Play(2);
    Tap(UINameConst::UIFurnitureShopBuyReward, "");
    Play(1);
    EXPECT_FALSE(HasBubble(music)) << "behind the shop";
    Tap(UINameConst::UIFurnitureShop, "Root/ButtonClose");
    Play(1);
    Tap(UINameConst::UIDecorationMain, "ScreenOrigin/FurniturePointButton_400112/PlaceBg");
    // No piece is tapped between opening the choice and confirming it, so he gets the one that was
    // already selected, the guitar.
    Tap(UINameConst::UIDecorationMain, "SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
    EXPECT_EQ(RoomManager::Instance().CurrentInRoom()->Data().GetNodeSelectedItemId(music), "400112_guitar");
    EXPECT_EQ(Diamonds(), before + 100);
}

TEST_F(FurnitureShopTest, WhatIsPaidAfterTheShopHasClosedIsHisAllTheSame) {
    ASSERT_TRUE(OpenAndBuy());
    Tap(UINameConst::UIFurnitureShop, "Root/ButtonClose");
    Play(1);
    // The answer comes when the shop window is already gone, so neither the delivery nor the
    // reward window may depend on it.
    store.answer(true, store.asked.back());
    EXPECT_TRUE(IsOpen(music));
    Play(2);
    Tap(UINameConst::UIFurnitureShopBuyReward, "");
    Play(1);
    EXPECT_FALSE(Opened(UINameConst::UIFurnitureShopBuyReward));
    EXPECT_TRUE(HasBubble(music));
}

TEST_F(FurnitureShopTest, WhatHeCantSeeFromHereIsInTheRoomThatIsNamed) {
    // Shows the reward for a place and gives back its title. The text is copied before the window
    // closes, and closing at once lets the next call start anew.
    const auto reads = [](int room, int place) {
        UIFurnitureGetRewardController::Show({room, place, {}, {}}, {});
        Play(1);
        const std::string text =
            Opened(UINameConst::UIFurnitureShopBuyReward)->Owner().GetAt<Label>("Root/TitleGroup/Text")->text;
        UIManager::Instance().CloseWindow(UINameConst::UIFurnitureShopBuyReward, true);
        return text;
    };
    EXPECT_EQ(reads(1, music), "Now pick your favourite!");
    EXPECT_EQ(reads(3, 400314), "Garden");
    // With the outer layer switched off, even a place in his own room is out of sight, so the
    // title changes from the invitation to the name of the room.
    RoomManager::Instance().CurrentInRoom()->SetHostLayer(1, false);
    EXPECT_EQ(reads(1, music), "Living room") << "he is in an inner one";
}

}  // namespace
