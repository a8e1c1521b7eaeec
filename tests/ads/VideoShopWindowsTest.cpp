#include <gtest/gtest.h>

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "support/Game.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"

namespace {

// A player with a hundred wins, who looks at the shops whose goods cost videos.
class VideoShopWindowsTest : public GameTest {
protected:
    VideoShopWindowsTest() {
        EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 100;
        Play(1);  // He gets what each player begins with.
        UIRoot::Instance().mUICamera = &SceneObject::Make("Camera").Add<Camera>();
    }

    // Taps a button as soon as its window is there, and looks at what follows.
    static void Tap(const char* window, const std::string& button) {
        ASSERT_TRUE(Comes([window] { return Opened(window); })) << window;
        Play(1);
        Opened(window)->SimulateButtonClick(button);
        Play(1);
    }
    static void GoBack() {
        Program::PressBack();
        Play(1);
    }
    // How many things the shop shows.
    static std::ptrdiff_t Things() {
        const auto& row = Opened(UINameConst::UIRVShop)->Owner().Find("Root/UI/Scroll View/Viewport/Content");
        return std::ranges::count_if(row->Children(), [](const auto& thing) { return thing->IsActive(); });
    }
};

// Whoever can't pay learns where diamonds are, with a store and without one.
TEST_F(VideoShopWindowsTest, TheWayToDiamondsLeadsBackToWhatTheyAreFor) {
    Videos videos;
    videos.UpdateRVShopState();
    ASSERT_TRUE(videos.IsRVShopOpen());
    while (videos.GetCurRVShopItem()->thing.ConsumeType() != RVShopConsumeType::Diamond)
        videos.RVShopFinishItem(*videos.GetCurRVShopItem());
    DiamondModel::Instance().SetDiamondNumber(0);
    const int wanted = videos.GetCurRVShopItem()->place;

    UIManager::Instance().OpenWindow(UINameConst::UIRVShop);
    Tap(UINameConst::UIRVShop, "Root/UI/ButtonBuy");
    EXPECT_FALSE(Opened(UINameConst::UIRVShop));
    EXPECT_TRUE(Opened(UINameConst::UIMsgBox));
    GoBack();
    {
        Store store;
        Tap(UINameConst::UIRVShop, "Root/UI/ButtonBuy");
        GoBack();  // From an offer, which comes before the shop.
        EXPECT_TRUE(Opened(UINameConst::GameShopPanel));
        GoBack();
        ASSERT_TRUE(Opened(UINameConst::UIRVShop));
    }
    EXPECT_EQ(videos.GetCurRVShopItem()->place, wanted);

    Clock::SetWallTime(Clock::WallTime() + 24 * 60 * 60 * 1000);
    videos.UpdateRVShopState();
    Opened(UINameConst::UIRVShop)->Owner().Call("RefreshShopList");
    Play(1);
    EXPECT_EQ(Things(), std::ptrdiff_t(videos.GetCurRVShopItems().size())) << "today's, and no others";
}

// He had closed the shop, and looks at it again when the video comes. Later a new day begins.
TEST_F(VideoShopWindowsTest, ATapTakesOnlyWhatTheRowOffers) {
    Videos videos;
    videos.UpdateRVShopState();
    UIManager::Instance().OpenWindow(UINameConst::UIRVShop);
    Tap(UINameConst::UIRVShop, "Root/UI/ButtonAD");
    GoBack();
    UIManager::Instance().OpenWindow(UINameConst::UIRVShop);
    Play(1);
    videos.asked.at(0)(true);
    ASSERT_EQ(videos.GetCurRVShopItem()->thing.ConsumeType(), RVShopConsumeType::Ad);
    const auto tapTwice = [&](std::size_t asked) {
        Tap(UINameConst::UIRVShop, "Root/UI/ButtonAD");
        EXPECT_EQ(videos.asked.size(), asked) << "first the row shows what comes next";
        Tap(UINameConst::UIRVShop, "Root/UI/ButtonAD");
        EXPECT_EQ(videos.asked.size(), asked + 1);
    };
    tapTwice(1);
    Clock::SetWallTime(Clock::WallTime() + 24 * 60 * 60 * 1000);
    videos.UpdateRVShopState();
    videos.RVShopFinishItem(*videos.GetCurRVShopItem());  // So its next thing has the place that he sees.
    tapTwice(2);
}

// A player's card runs out while he looks at what it brings him.
TEST_F(VideoShopWindowsTest, WhatTheMarketShowsIsWhatItGives) {
    Videos videos;
    Store store;
    const auto offer = [](const char* kind) {
        const std::string path = "Root/UI/Scroll View/Viewport/Content/ShopADSBigItemGroup/ShopADSBig";
        return Opened(UINameConst::UIRVMarket)->Owner().Find(path + kind + "/ButtonGroup/ButtonADS");
    };
    store.GiveMasterCard(1, 0, 0);
    UIManager::Instance().OpenWindow(UINameConst::UIRVMarket);
    Play(1);
    EXPECT_TRUE(offer("SuperItem"));
    EXPECT_FALSE(offer("Item"));
    StorageManager::Instance().GetStorage<StorageMain>()->IAPData.MastercardEndTime = 1;
    Play(1.5f);
    EXPECT_FALSE(offer("SuperItem"));
    EXPECT_TRUE(offer("Item"));
}

TEST_F(VideoShopWindowsTest, AnOfferForHoldersOfTheCardLeadsToIt) {
    Videos videos;
    Store store;
    for (ControlDataJson& group : AdDataConfigManager::Instance().table.control)
        group.rvmarket_free = group.rvmarket_master;
    UIManager::Instance().OpenWindow(UINameConst::UIRVMarket);
    Tap(UINameConst::UIRVMarket,
        "Root/UI/Scroll View/Viewport/Content/ShopADSBigItemGroup/ShopADSBigSuperItem/ButtonGroup/"
        "ButtonMasterOnly");
    EXPECT_FALSE(Opened(UINameConst::UIRVMarket));
    ASSERT_TRUE(Opened(UINameConst::UIMasterCard));
    GoBack();
    EXPECT_TRUE(Comes([] { return Opened(UINameConst::UIRVMarket); }));
}

}  // namespace
