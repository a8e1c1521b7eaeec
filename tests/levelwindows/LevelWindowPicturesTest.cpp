/*
 * Takes a picture of each window that can lie over a level, one after another in a single running
 * level. A coroutine fills the purse and hangs a balloon, then walks through a table of views: it
 * opens the window by name, waits, takes the picture and closes it. The views share the level's
 * data, so the event is set anew for each and the chest is put back afterwards.
 */
#include <gtest/gtest.h>

#include "ads/AdDataConfigManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "storage/resources/DiamondModel.h"
#include "support/EventHome.h"
#include "support/Gallery.h"
#include "support/Videos.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Never used as a fixture: deriving only makes AddRows public, so that a free function can call
// it.
struct Tables : LevelTest {
    using LevelTest::AddRows;
};

// A balloon with three gifts hangs beside the board.
void HangBalloon() {
    auto& ads = AdDataConfigManager::Instance().table;
    ads.common = {{.userGroup = 101, .platform = 200, .balloonMaxCount = 9, .ballonOpen = {1}}};
    Tables::files.clear();  // In another language the rows have been there already.
    Tables::ServeFiles();
    // The rewards "1,2,3" are ids of the balloonbonus rows, not of the things themselves: the
    // parcel holds 50 of 201, one of 2 and two of 3.
    Tables::AddRows(
        {{"balloon", R"({"id": 1, "levelGroups": [-1], "chance": 100, "time": 900, "endTime": 999, )"
                     R"("rewards": "1,2,3", "maxCount": 9, "buyType": 1, "buyParam": 12, )"
                     R"("sayText": "UI_game_parcel_text"})"},
         {"balloonbonus", R"({"id": 1, "rewardid": 201, "num": 50}, )"
                          R"({"id": 2, "rewardid": 2, "num": 1}, {"id": 3, "rewardid": 3, "num": 2})"}});
    InGameLevelSubSystem::Instance().GenBalloon(LevelDataModel::Instance().CurrLevelID());
    InGameLevelSubSystem::Instance().TileCrash();
}

// Each co_await hands control back so that the game can go on, while the table of views and the
// chest stay alive in the coroutine's own frame.
Routine LookAround() {
    DiamondModel::Instance().SetDiamondNumber(120);
    HangBalloon();
    const Args magnet{*MainDataConfigManager::Instance().GetBoost(2)};
    struct View {
        const char* name;
        const char* window;
        float seconds = 1;
        Args args = {};
        bool hasVideos = false;
        ActivityType event = ActivityType::ActivityNone;
    };
    const View views[] = {
        {"level", "", 7},
        {"level with a chest", UINameConst::UIGameChestGoal},
        {"level against the clock", UINameConst::UIFastCrashTimeGoal},
        {"break", UINameConst::UIGamePause},
        {"leaving", UINameConst::UIExitTile},
        {"leaving the beach", UINameConst::UIExitTile, 1, {}, false, ActivityType::SummerBeach},
        {"leaving the cabin", UINameConst::UIExitTile, 1, {}, false, ActivityType::Christmas2021},
        {"leaving a chest", UINameConst::UILoseChest},
        {"magnets", UINameConst::UIFREEPROPS, 1, magnet},
        {"magnets or a video", UINameConst::UIFREEPROPS, 1, magnet, true},
        {"parcel", UINameConst::UIParcel},
        {"first lesson", UINameConst::UIGameFTE},
        {"lamp", UINameConst::UIBubbleNew, 1.8f},
        {"second lamp", UINameConst::UIBubble}};
    for (const View& view : views) {
        // Windows offer a video only while this object lives, so it is made before the window
        // opens and goes with the turn of the loop.
        const auto videos = view.hasVideos ? std::make_unique<Videos>() : nullptr;
        LevelDataModel::Instance().LevelActivityType = view.event;
        const bool isEvent = LevelDataModel::Instance().IsEvent();
        // An event takes some frames to open, and its view has to wait for it.
        if (isEvent) OpenEvent(view.event);
        while (isEvent && !IsOpen(view.event)) co_await NextFrame();
        const auto chest = LevelDataModel::Instance().CurLevelChest;
        // A level with a chest has a window of its own for leaving, so the plain one is pictured
        // without. Comparing the pointers is enough, as the table holds this very constant.
        if (view.window == UINameConst::UIExitTile) LevelDataModel::Instance().CurLevelChest.reset();
        // The first view has an empty name and shows the bare level. ASSERT_TRUE can't stand here,
        // because its plain return isn't allowed in a coroutine.
        if (*view.window) EXPECT_TRUE(UIManager::Instance().OpenWindow(view.window, view.args)) << view.name;
        co_await RealSeconds(view.seconds);
        Gallery::Take(view.name);
        // Closed for good and not just hidden, so that the next view of the same window starts
        // with a new one.
        UIManager::Instance().CloseWindow(view.window, true);
        LevelDataModel::Instance().CurLevelChest = chest;
        co_await NextFrame();
    }
}

// The level is one against the clock, and has a chest.
TEST(LevelWindowPictures, AreTaken) {
    Gallery::Visit("wins 14\nwait 320\n", LookAround, {"--level", "10010"});
}

}  // namespace
