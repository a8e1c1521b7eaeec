#include <gtest/gtest.h>

#include "engine/objects/Callback.h"
#include "storage/resources/ResData.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The day's gift, which he first doesn't want, and a turn of the wheel.
Routine LookAround() {
    UIManager& windows = UIManager::Instance();
    windows.CloseWindow(UINameConst::UIStory, true);
    UIWindow* gift = windows.OpenWindow(UINameConst::UIDailyBonus);
    co_await RealSeconds(1);
    Gallery::Take("day's gift");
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
    wheel->SimulateButtonClick("Root/ButtonGroup/ButtonWatch");
    co_await Seconds(1.6f);
    Gallery::Take("wheel, at its fastest");
    co_await Seconds(9.5f);
    Gallery::Take("wheel, a tile");
    co_await Seconds(2);
    Gallery::Take("wheel, what it brought");
    windows.CloseWindow(UINameConst::UIGetReward, true);
    windows.CloseWindow(UINameConst::UISpin, true);
    windows.OpenWindow(UINameConst::UISpin);
    co_await RealSeconds(1);
    Gallery::Take("wheel, turned");
    windows.CloseWindow(UINameConst::UISpin, true);
    windows.OpenWindow(UINameConst::UIJackPot, Args{ResData(), 100104, Callback<>()});
    co_await RealSeconds(1);
    Gallery::Take("jackpot");
    windows.CloseWindow(UINameConst::UIJackPot, true);
}

TEST(GiftsPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 10\nwait 200\n",
                   LookAround);
}

}  // namespace
