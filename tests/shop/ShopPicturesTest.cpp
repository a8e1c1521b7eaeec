#include <gtest/gtest.h>

#include "shop/PurchaseSubSystem.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

Routine LeaveBehind(const char* path) {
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

TEST(ShopPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 60\nwait 200\n",
                   GoShopping);
}

}  // namespace
