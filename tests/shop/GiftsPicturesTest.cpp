/*
 * Takes pictures of the gift windows and checks a few states on the way. Each test gives
 * Gallery::Visit a script that leads into the game and then a routine, a coroutine that opens
 * windows, waits with co_await and takes a picture at the right moment. The routines share the
 * saved game and the tables with the visit, and they run again for another language. So each
 * clears what it depends on first, and puts back a table it has changed.
 */
#include <gtest/gtest.h>

#include "ads/AdDataConfigManager.h"
#include "engine/objects/Callback.h"
#include "engine/ui/Button.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/bonus/DailyGift.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The day's gift, which he first doesn't want, and a turn of the wheel.
Routine LookAround() {
    UIManager& windows = UIManager::Instance();
    // The story would otherwise stand in front of the pictures.
    windows.CloseWindow(UINameConst::UIStory, true);
    StorageManager::Instance()
        .GetStorage<StorageMain>()
        ->Spin.Clear();  // In another language he has turned it.
    UIWindow* gift = windows.OpenWindow(UINameConst::UIDailyBonus, {DailyGift::Give(DailyGift::Today())});
    co_await RealSeconds(1);
    Gallery::Take("day's gift");
    // The first press on the close button doesn't close the window: the same one is photographed
    // again and then used to claim the gift.
    gift->SimulateButtonClick("Root/CloseButton");
    co_await RealSeconds(1);
    Gallery::Take("day's gift, unwanted");
    gift->SimulateButtonClick("Root/ClaimButton");
    co_await RealSeconds(2);
    Gallery::Take("day's gift, taken");
    windows.CloseWindow(UINameConst::UIGetReward, true);
    windows.CloseWindow(UINameConst::UIDailyBonus, true);

    UIWindow* wheel = windows.OpenWindow(UINameConst::UISpin, Args{1});
    co_await RealSeconds(1);
    Gallery::Take("wheel");
    const auto* another = wheel->Owner().GetAt<Button>("Root/ButtonGroup/ButtonBuy");
    wheel->SimulateButtonClick("Root/ButtonGroup/ButtonWatch");
    co_await Seconds(1.6f);
    Gallery::Take("wheel, at its fastest");
    // EXPECT and not ASSERT, because ASSERT leaves with a plain return, which a coroutine may not
    // have.
    EXPECT_FALSE(another->IsUsable()) << "nothing would answer";
    co_await Seconds(9.5f);
    Gallery::Take("wheel, a tile");
    // By now 1.6 + 9.5 + 2 = 13.1 seconds have passed since the button was pressed.
    co_await Seconds(2);
    Gallery::Take("wheel, what it brought");
    windows.CloseWindow(UINameConst::UIGetReward, true);
    // The wheel can be turned again once the prize has been put away.
    EXPECT_TRUE(another->IsUsable());
    windows.CloseWindow(UINameConst::UISpin, true);
    windows.OpenWindow(UINameConst::UISpin);
    co_await RealSeconds(1);
    Gallery::Take("wheel, turned");
    windows.CloseWindow(UINameConst::UISpin, true);
    // Here a set of tiles is the prize and the reward is empty. Further down it is the other way
    // round: 60 diamonds and 0 in place of the tile.
    windows.OpenWindow(UINameConst::UIJackPot, Args{ResData(), 100104, Callback<>()});
    co_await RealSeconds(0.6f);
    Gallery::Take("jackpot begins");
    co_await RealSeconds(2.4f);
    Gallery::Take("jackpot");
    windows.CloseWindow(UINameConst::UIJackPot, true);
    windows.OpenWindow(UINameConst::UIJackPot, Args{RewardOf(int(ResourceId::Diamond), 60), 0, Callback<>()});
    co_await RealSeconds(1);
    Gallery::Take("jackpot for whoever has its tiles");
    windows.CloseWindow(UINameConst::UIJackPot, true);
}

// Where a video turns the wheel a second time, that takes the place of the free turn.
Routine TurnAgain() {
    UIManager& windows = UIManager::Instance();
    windows.CloseWindow(UINameConst::UIStory, true);
    // Lives in the coroutine's frame, so it stays in force over all the waits below until the
    // routine ends.
    Videos videos;
    auto& saved = StorageManager::Instance().GetStorage<StorageMain>()->Spin;
    saved.Clear();  // In another language he has turned it, and paid for it.
    // Enough for the turn that is bought further down.
    UserData::Instance().SetRes(ResourceId::Diamond, 60);
    windows.OpenWindow(UINameConst::UISpin, Args{1});
    co_await RealSeconds(1);
    Gallery::Take("wheel, for a video or a price");
    windows.CloseWindow(UINameConst::UISpin, true);

    // Changed while the wheel is closed; it is opened anew to show the other choice.
    AdDataConfigManager::Instance().table.global.front().Spin_RV_For_Reroll = 1;
    UIWindow* wheel = windows.OpenWindow(UINameConst::UISpin, Args{1});
    co_await RealSeconds(1);
    wheel->SimulateButtonClick("Root/ButtonGroup/ButtonBuy");
    co_await RealSeconds(13);
    Gallery::Take("wheel, turn again");
    // The prize is noted in the saved game, but not yet handed over.
    const int first = saved.WaitingPrize;
    EXPECT_GT(first, 0) << "it isn't his as long as he can change it";
    UIWindow* offer = windows.GetOpenedWindowByPath(UINameConst::UISpinAdReward);
    offer->SimulateButtonClick("Root/ButtonGroup/ButtonAgain");
    videos.asked.back()(true);
    // The new prize replaces the old one as soon as the video ends, before the wheel has turned.
    // This holds only if the two prizes differ.
    EXPECT_NE(saved.WaitingPrize, first) << "the first two are arranged";
    co_await RealSeconds(13);
    Gallery::Take("wheel, turned again");
    // After the second turn there is nothing left to choose: the prize is handed over and the note
    // is cleared.
    EXPECT_EQ(saved.WaitingPrize, 0);
    EXPECT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UIGetReward));
    windows.CloseWindow(UINameConst::UIGetReward, true);
    windows.CloseWindow(UINameConst::UISpin, true);
    // In the next language the first picture needs the wheel without this choice again.
    AdDataConfigManager::Instance().table.global.front().Spin_RV_For_Reroll = 0;
}

// Owners of the card get more, and in December a bell as well.
Routine LookAtOwnersGift(const char* picture) {
    UIManager& windows = UIManager::Instance();
    windows.CloseWindow(UINameConst::UIStory, true);
    // Must come before Today is asked, or the gift would be that of a player without a card.
    PurchaseSubSystem::Instance().GiveMasterCard(7, 0, 0);
    windows.OpenWindow(UINameConst::UIDailyBonus, {DailyGift::Give(DailyGift::Today())});
    co_await RealSeconds(1);
    Gallery::Take(picture);
    windows.CloseWindow(UINameConst::UIDailyBonus, true);
}

TEST(GiftsPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 10\nwait 200\n",
                   LookAround);
}

TEST(WheelPictures, ShowThatAnotherTurnReplacesWhatTheFirstHasBrought) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 10\nwait 200\n",
                   TurnAgain);
}

// The lambda is not a coroutine itself. It passes the pointer to LookAtOwnersGift, whose frame
// keeps a copy, so the lambda needn't outlive the call; the text must, which a literal does.
void VisitOwner(const char* day, const char* picture) {
    Gallery::Visit("tap AgreeButton\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 300\n",
                   [=] { return LookAtOwnersGift(picture); }, {"--date", day});
}

// A day outside December, to show the gift without the bell.
TEST(OwnersGiftPictures, AreTaken) { VisitOwner("2026-10-1", "owner's gift"); }
TEST(OwnersGiftPictures, AreTakenInDecember) { VisitOwner("2026-12-10", "owner's gift in December"); }

}  // namespace
