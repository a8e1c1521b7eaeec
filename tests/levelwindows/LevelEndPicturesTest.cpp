/*
 * Opens the windows that can follow a level one after the other and takes a picture of each. The
 * table says which window to open, what the player does in it, how long to wait, and whether there
 * is a chest or a video. Prepare first brings the shared level data into the state of a won level,
 * and LookAround then goes through the rows, setting chest and videos anew for each.
 */
#include <gtest/gtest.h>

#include "core/timers/TimeScheduler.h"
#include "engine/ui/Button.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

struct View {
    const char* name;
    const char* window;
    std::function<void(UIWindow&)> then = {};  // What the player has done there.
    float seconds = 1;
    bool hasChest = false, hasVideos = false;
};

void Tap(UIWindow& window, const char* button = "") {
    // An empty path means the button on the window's own object. Where there is no button, nothing
    // is tapped.
    if (auto* tapped = *button ? window.Owner().GetAt<Button>(button) : window.Owner().Get<Button>())
        tapped->Tap();
}

// He taps on a video, and has watched it in a moment.
void Watch(UIWindow& window, const char* button) {
    Tap(window, button);
    // Needs a Videos as the current AdSubSystem, so its row must set hasVideos. The last request
    // is the one that the tap has just made.
    static_cast<Videos&>(AdSubSystem::Instance()).asked.back()(true);
}

const View views[] = {
    {"success", UINameConst::UIGameSuccess, {}, 1.8f},
    {"coins", UINameConst::UIGameNormalReward},
    {"coins or a video", UINameConst::UIGameNormalReward, {}, 1.2f, false, true},
    {"coins twice", UINameConst::UIGameNormalReward,
     [](UIWindow& window) { Watch(window, "Root/ButtonDouble"); }, 1.5f, false, true},
    {"chest", UINameConst::UIGameOpenBox, {}, 1, true},
    {"chest open", UINameConst::UIGameOpenBox, [](UIWindow& window) { Tap(window); }, 5, true, true},
    {"chest with coins twice", UINameConst::UIGameOpenBox,
     [](UIWindow& window) {
         Tap(window);
         // Has to come before the 5 seconds of this row are over: the callback holds a reference
         // to the window, which is closed after the picture.
         TimeScheduler::Schedule(4, [&window] { Watch(window, "Root/ButtonDouble"); });
     },
     5, true, true},
    {"treasure", UINameConst::UITreasureReward},
    {"video box", UINameConst::UILevelWinRVBox},
    {"video box open", UINameConst::UILevelWinRVBox,
     [](UIWindow& window) { Watch(window, "Root/ButtonPlayOn"); }, 3, false, true},
    {"revive", UINameConst::UIResurrect},
    {"revive or a video", UINameConst::UIResurrect, {}, 1, false, true},
    {"revive without its video", UINameConst::UIResurrect,
     [](UIWindow&) { static_cast<Videos&>(AdSubSystem::Instance()).isReady = false; }, 1, false, true},
    {"revive with a chest", UINameConst::UIResurrect,
     [](UIWindow& window) { Tap(window, "Root/UI/ButtonClose"); }, 1, true},
    {"buy a revive", UINameConst::UIBuyReviveItem},
    {"time up", UINameConst::UITimeUp},
    {"time up with a chest", UINameConst::UITimeUp,
     [](UIWindow& window) { Tap(window, "Root/UI/ButtonClose"); }, 1, true},
    {"retry", UINameConst::UIRetry},
    {"retry without the chest", UINameConst::UIRetry, {}, 1, true},
    {"retry without energy", UINameConst::UIRetry,
     [](UIWindow& window) {
         // The objects are switched by hand, so the picture doesn't depend on how much energy the
         // player has.
         window.Owner().Find("Root/UI/ButtonRetry")->SetActive(false);
         window.Owner().Find("Root/UI/DontHaveEnergyGroup")->SetActive(true);
     },
     1, false, true},
};

// A player has won a chest and treasure, and owns what he could be asked for.
LevelChestData Prepare() {
    auto& level = LevelDataModel::Instance();
    DiamondModel::Instance().SetDiamondNumber(120);
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, 2);
    const LevelChestData chest = *HomeDataConfigManager::Instance().GetLevelChest(3);
    // The victory comes first, as treasure and chest are added to the winnings of a won level.
    level.GameVictory();
    level.Winnings().GiveTreasures(1, CommonUtils::ConvertString2CommonResData("201,120#101,4"));
    level.Winnings().GiveChest(chest);
    return chest;
}

Routine LookAround() {
    // Static, so the level is won once, and the same chest serves the rows that ask for one.
    static const LevelChestData chest = Prepare();
    co_await Seconds(5);
    // The victory brings up windows of its own, which would otherwise stand in the first pictures.
    UIManager::Instance().CloseAllWindows();
    for (const View& view : views) {
        // Lives for one round of the loop, so the next row starts without videos unless it asks
        // for them.
        const auto videos = view.hasVideos ? std::make_unique<Videos>() : nullptr;
        LevelDataModel::Instance().CurLevelChest = view.hasChest ? std::optional(chest) : std::nullopt;
        // Held as a Ref and tested again after the waits, because the tap may have closed the
        // window by then.
        const Ref<UIWindow> window = UIManager::Instance().OpenWindow(view.window);
        EXPECT_TRUE(window) << view.name;
        if (!window) continue;
        co_await RealSeconds(0.5f);
        if (view.then) view.then(*window);
        co_await RealSeconds(view.seconds);
        EXPECT_TRUE(window) << view.name;
        Gallery::Take(view.name);
        UIManager::Instance().CloseWindow(view.window, true);
        co_await NextFrame();
    }
}

// What a player sees at the end of a level.
TEST(LevelEndPictures, AreTaken) { Gallery::Visit("wait 240\n", LookAround, {"--level", "10001"}); }

}  // namespace
