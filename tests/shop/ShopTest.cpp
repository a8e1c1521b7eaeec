/*
 * Checks what purchases bring to the player: diamonds, days of the card, coupons, and the report
 * to whoever opened the stall. The tests click in the real windows, while the Store holds back
 * each payment request until a test answers it, so a window can close or a coupon can end in
 * between. Choose opens the stall and makes a request, Pay answers it, and Leave closes the panel.
 * The last two tests need no windows and compare the tables of goods with their icons and
 * deliveries.
 */
#include <gtest/gtest.h>

#include "ads/AdDataConfigManager.h"
#include "engine/draw/Label.h"
#include "engine/time/Clock.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "support/Levels.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

// The real home, with a store.
class ShopTest : public LevelTest {
protected:
    ShopTest() { ComeHome(); }

    // Opens the stall and takes the first pack.
    void Choose(const char* card) {
        // The callback reports the end of a visit and adds one word to heard, so a test sees both
        // what was reported and how often.
        store.OpenShopPanel([this](bool isBought) { heard += isBought ? "bought " : "nothing "; });
        Play(1);
        Opened(UINameConst::GameShopPanel)
            ->SimulateButtonClick("Root/UI/Scroll View/Viewport/Content/" + std::string(card) + "/Button");
    }
    static void Leave() {
        Opened(UINameConst::GameShopPanel)->SimulateButtonClick("Root/ButtonClose");
        Play(1);
    }
    void Pay() {
        // Answers the latest request, whether or not its window is still open, then plays three
        // seconds for the delivery to show.
        store.answer(true, store.asked.back());
        Play(3);
    }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }

    Store store;
    std::string heard;
};

TEST_F(ShopTest, WhoeverSentHimThereHearsWhetherHeHasBoughtSomething) {
    const int before = Diamonds();
    Choose("ShopSmallItem");
    store.answer(false, store.asked.back());
    Leave();
    EXPECT_EQ(heard, "nothing ");
    Choose("ShopSmallItem");
    Pay();
    Opened(UINameConst::UIGetReward)->SimulateButtonClick("");
    Play(1);
    Leave();
    EXPECT_EQ(heard, "nothing bought ");
    EXPECT_EQ(Diamonds(), before + 60);
}

// A payment from before may arrive while he tries once more.
TEST_F(ShopTest, ItsPurseIsRightAlsoAfterAPurchaseThatFailed) {
    Choose("ShopSmallItem");
    // This is the late payment: the purse grows by 60 while the new request is still open, and the
    // label must show that sum even though the request then fails.
    DiamondModel::Instance().SetDiamondNumber(Diamonds() + 60);
    store.answer(false, store.asked.back());
    Play(1);
    const SceneObject* purse =
        Opened(UINameConst::GameShopPanel)->Owner().Find("Root/DiamondButton/Root/CountText");
    EXPECT_EQ(purse->Get<Label>()->text, std::to_string(Diamonds()));
}

// From the wheel it leads back there, and past the videos once a day.
TEST_F(ShopTest, WhoBuysNothingIsNotLedInACircle) {
    const Videos videos;
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 70;
    // Without diamonds he can't pay for a turn, so the wheel's button leads to the stall.
    DiamondModel::Instance().SetDiamondNumber(0);
    UIManager::Instance().OpenWindow(UINameConst::UISpin);
    for (const bool isFirst : {true, false, false}) {
        Play(1);
        Opened(UINameConst::UISpin)->SimulateButtonClick("Root/ButtonGroup/ButtonBuy");
        Play(1);
        if (!Opened(UINameConst::GameShopPanel)) UIManager::Instance().Back();  // An offer comes first.
        Play(1);
        Leave();
        EXPECT_TRUE(Opened(UINameConst::UISpin));
        // The videos are offered in the first of the three passes only. Their window is closed
        // below, or the next pass would find the old one and take it for a new offer.
        EXPECT_EQ(Opened(UINameConst::UIRVMarket) != nullptr, isFirst);
        UIManager::Instance().CloseWindow(UINameConst::UIRVMarket, true);
    }
}

TEST_F(ShopTest, WhatIsPaidAfterTheWindowHasClosedIsHisAllTheSame) {
    const int before = Diamonds();
    Choose("ShopSmallItem");
    // The request outlives its window: the answer comes after the panel has closed and still
    // brings the 60 diamonds.
    Leave();
    Pay();
    EXPECT_EQ(Diamonds(), before + 60);
    Opened(UINameConst::UIGetReward)->SimulateButtonClick("");
    Play(1);

    UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
    Play(1);
    Opened(UINameConst::UIMasterCard)->SimulateButtonClick("Root/ButtonGroup/ButtonBuy1");
    Opened(UINameConst::UIMasterCard)->SimulateButtonClick("Root/BtnDisplayReturn");
    Play(1);
    Pay();
    // This card lasts 7 days and brings 3 coupons, here too with its window closed before the
    // payment.
    EXPECT_EQ(store.GetMasterCardExpireTimeByDay(), 7);
    EXPECT_EQ(store.ShopCouponCount(), 3);
    Opened(UINameConst::UIMasterCardReward)->SimulateButtonClick("");
    Play(1);
    EXPECT_FALSE(Opened(UINameConst::UIMasterCardReward));
}

TEST_F(ShopTest, ACouponBringsWhatTheCardsPromiseEvenIfItEndsMeanwhile) {
    const int before = Diamonds();
    store.AddShopCoupon(1, 3);
    Choose("ShopSmallMasterItem");
    // The coupon was good for 3 seconds, and the clock jumps by 4000 milliseconds after the pack
    // was chosen but before it is paid. The choice decides: he gets 72 diamonds, not the 60 of the
    // usual small pack.
    Clock::SetWallTime(CommonUtils::GetUTCTime() + 4000);
    Play(2);
    EXPECT_FALSE(store.HasShopCoupon());
    Pay();
    EXPECT_EQ(Diamonds(), before + 72);
    Opened(UINameConst::UIShopMasterReward)->SimulateButtonClick("");
    Play(1);
    EXPECT_EQ(heard, "bought ") << "the next visit has the usual packs";
}

TEST_F(ShopTest, VideosEarnADayOfTheCard) {
    Videos videos;
    UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
    Play(1);
    const auto watch = [&](bool toItsEnd) {
        Opened(UINameConst::UIMasterCard)->SimulateButtonClick("Root/WatchADSGroup/ButtonWatch");
        videos.asked.back()(toItsEnd);
        Play(1);
    };
    // Two of these three count, as the second is broken off, so the card needs one more.
    for (const bool toItsEnd : {true, false, true}) watch(toItsEnd);
    EXPECT_FALSE(store.IsMasterCardUser());
    watch(true);
    EXPECT_EQ(store.GetMasterCardExpireTimeByDay(), 1);
    EXPECT_EQ(store.ShopCouponCount(), 1);
    Play(1);
    Opened(UINameConst::UIMasterCardReward)->SimulateButtonClick("");
    Play(1);
    EXPECT_FALSE(Opened(UINameConst::UIMasterCard)) << "he has what he came for";
    UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
    Play(1);
    // If the old count were still there, this single video would bring a second coupon at once.
    watch(true);
    EXPECT_EQ(store.ShopCouponCount(), 1) << "the next day takes as many videos";
}

TEST_F(ShopTest, WhateverIsSoldHasItsPicture) {
    for (const PurchaseItem& item : IapDataConfigManager::Instance().GetAllPurchaseItem())
        for (const ResData& reward : item.rewards)
            EXPECT_TRUE(UserData::GetResourceIcon(reward.id)) << item.product_id << " " << reward.id;
    EXPECT_TRUE(DiamondModel::getDiamondSprite());
}

TEST_F(ShopTest, ACardIsACardHoweverItWasSold) {
    // Gives the delivery's text, which names its kind and its content and is empty for a plain
    // shop item.
    const auto sells = [](int item) {
        return Delivery::Of(*IapDataConfigManager::Instance().GetPurchaseItem(item)).ToText();
    };
    const AdGlobalDataJson& cards = AdDataConfigManager::Instance().GlobalData();
    EXPECT_EQ(sells(cards.MasterCard_7_Days_First), "Card 7");
    EXPECT_EQ(sells(cards.MasterCard_30_Days_PurchaseItem), "Card 30");
    const PurchaseItem& month =
        *IapDataConfigManager::Instance().GetPurchaseItem(cards.MasterCard_30_Days_PurchaseItem);
    Delivery::Of(month).Give(month);
    EXPECT_EQ(store.ShopCouponCount(), 10);
    EXPECT_EQ(sells(IapDataConfigManager::Instance().GetAllShopItems().front().shopItemId), "");
    const PackGroup& offer = IapDataConfigManager::Instance().GetAllPackGroup().front();
    const int pack = offer.PackData().front();
    EXPECT_EQ(sells(IapDataConfigManager::Instance().GetPackData(pack)->shopItemId),
              fmt::format("Pack {},{}", offer.id(), pack));
}

}  // namespace
