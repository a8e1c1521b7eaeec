/*
 * Walks through the video shop and the video market in a running game and takes pictures for the
 * gallery on the way. GoAround is a routine that waits in real seconds for windows to settle,
 * clicks their buttons and answers the requested videos itself through the Videos helper. The
 * pictures depend on the order: first the shop until it is empty, then the market without the
 * card, and last the market with it.
 */
#include <gtest/gtest.h>

#include "ads/AdSubSystem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Gallery.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

UIWindow* Opened(const char* path) { return UIManager::Instance().GetOpenedWindowByPath(path); }

// An empty name takes no picture, and where no reward window is open the click is left out.
Routine TakeReward(const char* picture) {
    co_await RealSeconds(1.5f);
    if (*picture) Gallery::Take(picture);
    if (UIWindow* reward = Opened(UINameConst::UIGetReward)) reward->SimulateButtonClick("");
    co_await RealSeconds(1);
}

// Both shops, from the first thing to the last, and the market of a member.
Routine GoAround() {
    Videos videos;
    auto& saved = *StorageManager::Instance().GetStorage<StorageMain>();
    // The card and the list are cleared before the shops are set up, so the tour doesn't depend on
    // what the saved game held.
    saved.IAPData.MastercardEndTime = 0;
    saved.AdData.CurRVShopListID = 0;
    videos.UpdateRVShopState();
    videos.ResetRVMarket();
    co_await RealSeconds(1.5f);
    Gallery::Take("video shops at home");

    UIWindow* shop = UIManager::Instance().OpenWindow(UINameConst::UIRVShop);
    co_await RealSeconds(1);
    Gallery::Take("video shop");
    // The window is looked up before each round because the shop closes itself after its last
    // thing, and the pointer may be used only while it is open. Five rounds are the limit should
    // it stay open.
    for (int thing = 0; Opened(UINameConst::UIRVShop) && thing < 5; ++thing) {
        const bool isForDiamonds =
            videos.GetCurRVShopItem()->thing.ConsumeType() == RVShopConsumeType::Diamond;
        if (isForDiamonds) Gallery::Take("video shop, for diamonds");
        shop->SimulateButtonClick(isForDiamonds ? "Root/UI/ButtonBuy" : "Root/UI/ButtonAD");
        // The click has just added its callback at the end; true says that the video was watched
        // to its end.
        if (!isForDiamonds) videos.asked.back()(true);
        co_await TakeReward(thing == 0 ? "video shop, a reward" : "");
    }
    EXPECT_FALSE(Opened(UINameConst::UIRVShop));
    // Opened again on the same day, the shop shows what he has taken.
    UIManager::Instance().OpenWindow(UINameConst::UIRVShop);
    co_await RealSeconds(1);
    Gallery::Take("video shop, all taken");
    UIManager::Instance().CloseWindow(UINameConst::UIRVShop, true);

    UIWindow* market = UIManager::Instance().OpenWindow(UINameConst::UIRVMarket);
    co_await RealSeconds(1.5f);
    Gallery::Take("video market");
    const std::string offers = "Root/UI/Scroll View/Viewport/Content/";
    market->SimulateButtonClick(offers + "ShopADSBigItemGroup/ShopADSBigItem/ButtonGroup/ButtonADS");
    // Each request is answered before the next click, so the last callback is the right one.
    videos.asked.back()(true);
    market->SimulateButtonClick(offers + "ShopADSSmallItemGroup/ShopADSSmallItem/ButtonGroup/ButtonADS");
    videos.asked.back()(true);
    co_await TakeReward("video market, a reward");
    Gallery::Take("video market, taken");
    videos.isReady = false;
    // Gives the open window time to notice that no video is ready.
    co_await RealSeconds(1.5f);
    Gallery::Take("video market, no video");
    videos.isReady = true;
    UIManager::Instance().CloseWindow(UINameConst::UIRVMarket, true);

    // The card comes while the market is closed, so the window opens with the offers for its
    // holders.
    PurchaseSubSystem::Instance().GiveMasterCard(7, 0, 0);
    UIManager::Instance().OpenWindow(UINameConst::UIRVMarket);
    co_await RealSeconds(1.5f);
    Gallery::Take("video market, with the card");
    UIManager::Instance().CloseWindow(UINameConst::UIRVMarket, true);
}

TEST(VideoShopsPictures, AreTaken) { Gallery::Visit(Gallery::WayHomeAfter(80), GoAround); }

}  // namespace
