#include <gtest/gtest.h>

#include "ads/AdSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Day.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DateTime.h"

namespace {

// A day begins, and so many chests have been won.
void WinChests(const DateTime& day, int chests) {
    auto& ads = AdSubSystem::Instance();
    SetDate(day);
    ads.UpdatePiggyBank();
    while (chests-- > 0) ads.PiggyBankUpdate();
}

Routine Open(const char* name) {
    UIManager::Instance().OpenWindow(UINameConst::UISafeBox);
    co_await RealSeconds(2.5f);
    Gallery::Take(name);
}

// The pig as it fills, what it brings, and the one that videos open.
Routine LookAround() {
    UIManager& windows = UIManager::Instance();
    StorageAdData& saved = StorageManager::Instance().GetStorage<StorageMain>()->AdData;
    saved.CurPiggyBankOpenTime = 0;  // He may have emptied this one in another language.
    saved.ReplacedPiggyBank.CurPiggyBankOpenTime = 0;
    Store store;
    WinChests({2030, 5, 1, 12}, 2);
    co_await Open("piggy bank");
    windows.GetOpenedWindowByPath(UINameConst::UISafeBox)->SimulateButtonClick("Root/HintButton");
    co_await RealSeconds(0.5f);
    Gallery::Take("piggy bank explained");
    windows.CloseWindow(UINameConst::UISafeBox, true);
    // An hour later on the same day the bank keeps its first two chests, so these four come on top
    // and fill it.
    WinChests({2030, 5, 1, 13}, 4);
    co_await RealSeconds(2);
    Gallery::Take("piggy bank at home");
    co_await Open("piggy bank full");
    windows.GetOpenedWindowByPath(UINameConst::UISafeBox)
        ->SimulateButtonClick("Root/Middle/ButtonGroup/BuyButton");
    // The click has put the request at the end of `asked`; until it is answered the purchase stays
    // pending.
    store.answer(true, store.asked.back());
    co_await RealSeconds(3);
    Gallery::Take("piggy bank bought");
    windows.GetOpenedWindowByPath(UINameConst::UISafeBoxReward)->SimulateButtonClick("");
    co_await RealSeconds(1);
    EXPECT_FALSE(windows.GetOpenedWindowByPath(UINameConst::UISafeBox)) << "it was the last one";

    // Created only now, so that the first day passes without it.
    Videos videos;
    WinChests({2030, 5, 2, 12}, 2);
    co_await Open("piggy bank for videos");
    const auto watch = [&] {
        // The window is looked up anew for each video, and the request is read after the click
        // that makes it.
        windows.GetOpenedWindowByPath(UINameConst::UISafeBox)
            ->SimulateButtonClick("Root/Middle/ButtonGroup/AdButton");
        videos.asked.back()(true);
    };
    watch();
    watch();
    co_await RealSeconds(0.5f);
    Gallery::Take("piggy bank for one more video");
    watch();
    co_await RealSeconds(3);
    windows.GetOpenedWindowByPath(UINameConst::UISafeBoxReward)->SimulateButtonClick("");
    co_await RealSeconds(2);
    Gallery::Take("piggy bank next");
    // Here another bank follows, so the window is still open and must be closed by hand, unlike
    // after the purchase.
    windows.CloseWindow(UINameConst::UISafeBox, true);
}

TEST(PiggyPictures, AreTaken) { Gallery::Visit(Gallery::WayHomeAfter(60), LookAround); }

}  // namespace
