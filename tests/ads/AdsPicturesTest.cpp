/*
 * Takes pictures of what the trial advertising service puts on the screen, and of the thanks that
 * follow an interstitial. The routine drives a service of its own directly, so no rule about when
 * an advertisement may come has a say.
 */
#include <gtest/gtest.h>

#include "standins/LocalMax.h"
#include "storage/resources/ResData.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIGetRewardController.h"

namespace {

// The two advertisements for trial, and the thanks for one.
Routine LookAround() {
    LocalMax service;
    service.InitializeSdk("", [](const MaxReport&) {});
    // The words only name the pictures, since both calls ask the service for the same thing.
    for (const char* thing : {"cocoa", "nap"}) {
        service.Show(AD_Type::RewardVideo, "video", "");
        co_await RealSeconds(1.5f);
        Gallery::Take(std::string("trial advertisement, ") + thing);
        // Comes on top of the time before the picture, so the first video is over when the next is
        // asked for.
        co_await RealSeconds(LocalMax::Seconds);
    }
    for (const AD_Type kind : {AD_Type::Banner, AD_Type::Mrec}) {
        service.Create(kind, "standing");
        service.SetShown(kind, "standing", true);
    }
    co_await RealSeconds(0.5f);
    Gallery::Take("trial banner and rectangle");
    service.SetShown(AD_Type::Mrec, "standing", false);
    service.UpdatePosition(AD_Type::Banner, "standing", {20, 60});
    service.SetBannerWidth("standing", 400);
    co_await RealSeconds(0.5f);
    Gallery::Take("trial banner, moved");
    service.SetShown(AD_Type::Banner, "standing", false);
    ResData diamonds{101};
    // Equal bounds leave no choice but two.
    diamonds.num.min = diamonds.num.max = 2;
    UIGetRewardController::ShowGiven({diamonds}, {}, UINameConst::UIGetRewardInt);
    co_await RealSeconds(1.5f);
    Gallery::Take("thanks for an interstitial");
    UIManager::Instance().CloseWindow(UINameConst::UIGetRewardInt, true);
}

TEST(AdsPictures, AreTaken) { Gallery::Visit(Gallery::WayHome, LookAround); }

}  // namespace
