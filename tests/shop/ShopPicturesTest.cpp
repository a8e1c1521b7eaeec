/*
 * Plays two scripted visits, one to the stall and one to the card window, and takes a named
 * picture at each stage. Gallery::Visit gets a list of taps and a routine, which opens windows,
 * waits in real seconds while they move, takes a picture and goes on. The Store collects the
 * payment requests in asked, and the routine itself answers the latest one. A picture shows the
 * state that the steps before it have left, so their order matters.
 */
#include <gtest/gtest.h>

#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

Routine LeaveBehind(const char* path) {
    // The pause gives the closed window time to go, so that it isn't in the next picture.
    UIManager::Instance().CloseWindow(path, true);
    co_await RealSeconds(0.5f);
}

// The stall, with and without a coupon, and what the player gets there.
Routine GoShopping() {
    UIManager::Instance().CloseWindow(UINameConst::UIStory, true);  // It greets a new player.
    Store store;
    constexpr const char* pack = "Root/UI/Scroll View/Viewport/Content/ShopSmallItem/Button";
    constexpr const char* couponPack = "Root/UI/Scroll View/Viewport/Content/ShopSmallMasterItem/Button";
    for (const char* currency : {"dollars", "euros", "yen"}) {
        store.currency = currency;
        store.OpenShopPanel();
        co_await RealSeconds(1);
        Gallery::Take(std::string("shop ") + currency);
        // The panel with yen stays open, since the purchase below clicks in that very window.
        if (currency != std::string("yen")) co_await LeaveBehind(UINameConst::GameShopPanel);
    }
    UIManager::Instance().GetOpenedWindowByPath(UINameConst::GameShopPanel)->SimulateButtonClick(pack);
    store.answer(true, store.asked.back());
    co_await RealSeconds(2);
    Gallery::Take("shop bought");
    UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGetReward)->SimulateButtonClick("");
    co_await RealSeconds(1.2f);
    Gallery::Take("shop diamonds fly");
    co_await LeaveBehind(UINameConst::GameShopPanel);

    // A single coupon: the purchase below uses it up, and the last check of this routine relies on
    // that.
    store.AddShopCoupon(1, 5000);
    store.OpenShopPanel();
    co_await RealSeconds(1);
    Gallery::Take("shop coupon");
    UIManager::Instance().GetOpenedWindowByPath(UINameConst::GameShopPanel)->SimulateButtonClick(couponPack);
    store.answer(true, store.asked.back());
    co_await RealSeconds(3);
    Gallery::Take("shop coupon bought");
    UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIShopMasterReward)->SimulateButtonClick("");
    co_await RealSeconds(3);
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::GameShopPanel))
        << "no coupon is left";
}

// The card: for a new member, for one whose card ends soon, and with videos that earn a day.
Routine JoinTheClub() {
    UIManager::Instance().CloseWindow(UINameConst::UIStory, true);
    Store store;
    auto& saved = StorageManager::Instance().GetStorage<StorageMain>()->IAPData;
    // An end time of zero makes him a player without a card, whatever the save held before.
    saved.MastercardEndTime = 0;
    const auto show = [](const char* name) -> Routine {
        UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
        co_await RealSeconds(1);
        Gallery::Take(name);
    };
    store.currency = "euros";
    co_await show("card");
    UIManager::Instance()
        .GetOpenedWindowByPath(UINameConst::UIMasterCard)
        ->SimulateButtonClick("Root/ButtonGroup/ButtonBuy2");
    store.answer(true, store.asked.back());
    co_await RealSeconds(2);
    Gallery::Take("card bought");
    UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMasterCardReward)->SimulateButtonClick("");
    co_await RealSeconds(1);
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMasterCard));
    Gallery::Take("card at home");

    // 86'000'000 is a little less than the 86'400'000 milliseconds of a day, so the card is still
    // valid but about to end.
    saved.MastercardEndTime = CommonUtils::GetUTCTime() + 86'000'000;
    store.currency = "yen";
    co_await show("card ends");
    co_await LeaveBehind(UINameConst::UIMasterCard);

    saved.MastercardEndTime = 0;
    // Created only now, so that the pictures above are without videos, and it has to live until
    // the last one is taken.
    const Videos videos;
    co_await show("card videos");
    co_await LeaveBehind(UINameConst::UIMasterCard);
}

TEST(CardPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 60\nwait 200\n",
                   JoinTheClub);
}

TEST(ShopPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 60\nwait 200\n",
                   GoShopping);
}

}  // namespace
