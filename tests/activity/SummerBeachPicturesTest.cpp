/*
 * Walks a running game through the windows of the beach event and takes a picture of each. A
 * script of taps and wins leads home first, then one coroutine opens the windows in turn. Between
 * the pictures it reports wins straight to the event, so the order of the steps decides what the
 * windows have to show. The windows share the game's singletons, and so each one is closed before
 * the next is opened.
 */
#include <gtest/gtest.h>

#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/beach/UISummerBeachGetBigRewardController.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/objects/SceneObject.h"
#include "support/EventPictures.h"
#include "support/Gallery.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// In summer, with enough wins before the first look at home.
constexpr const char* wayToTheBeach =
    "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\n"
    "wait 120\ntap UIStory/Root/MaskButton\ntap BtnDisplayReturn/BtnDisplayReturn\n"
    "tap UIBattlePass/Root/ButtonClose\nwait 200\n";

// What is said to somebody who gives up a level at the beach.
Routine GiveUpLevel() {
    // Set before the window opens, so that it is opened for a beach level, and put back to
    // ActivityNone below, or the later pictures would still be taken as if one were being played.
    LevelDataModel::Instance().LevelActivityType = ActivityType::SummerBeach;
    UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::UIResurrect);
    window->SimulateButtonClick("Root/UI/ButtonClose");
    co_await RealSeconds(1);
    Gallery::Take("beach level given up");
    UIManager::Instance().CloseWindow(UINameConst::UIResurrect, true);
    LevelDataModel::Instance().LevelActivityType = ActivityType::ActivityNone;
}

// A coroutine cannot leave by a plain return, which is what gtest's ASSERT macros use. Hence each
// check here adds a failure and ends with co_return.
Routine LookAtTheBeach() {
    Gallery::Take("beach at home");
    auto* beach = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
    if (!beach) {
        ADD_FAILURE() << "it is closed";
        co_return;
    }
    // Lives until the routine ends and so covers each window below.
    Videos videos;
    beach->ActivityLevelPassed(true);
    co_await LookAtWindow("SummerBeach/UISummerBeachNewTile", "beach window");
    UIManager::Instance()
        .OpenActivityWindow("SummerBeach/UISummerBeachNewTile")
        ->SimulateButtonClick("Root/TopGroup/BtnHelp");
    co_await RealSeconds(1);
    Gallery::Take("beach help");
    UIManager::Instance().CloseWindow("SummerBeach/UISummerBeachNewTile", true);
    co_await GiveUpLevel();
    co_await LookAtWindow("SummerBeach/UISummerBeachNewTilePreview", "beach tiles");
    co_await LookAtWindow("SummerBeach/UISummerBeachGetReward", "beach first win");
    // With the win above these make three in a row, which completes a group. The same reward
    // window now has a third win to show, and the beach closes, as the picture of the button
    // further down needs.
    beach->ActivityLevelPassed(true);
    beach->ActivityLevelPassed(true);
    co_await LookAtWindow("SummerBeach/UISummerBeachGetReward", "beach third win");
    co_await LookAtWindow("SummerBeach/UIFailureConcern", "beach comfort");
    UISummerBeachGetBigRewardController::Show(beach->TileID(), {});
    co_await RealSeconds(1);
    Gallery::Take("beach whole set");
    UIManager::Instance().CloseWindow("SummerBeach/UISummerBeachGetBigReward", true);
    co_await RealSeconds(1);
    UIManager::Instance().CloseWindow(UINameConst::UIBattlePass, true);  // It has its day, too.
    co_await RealSeconds(1);

    SceneObject* levels = SceneObject::FindActive("MsgUI/BtnActivity");
    if (!levels) co_return void(ADD_FAILURE() << "its button is missing");
    // The button is brought up to date by hand, since the wins came from here and not from a
    // played level.
    beach->UpdatePlayBtn(*levels);
    beach->ShowEnterLevelTip(*levels);
    co_await RealSeconds(1);
    Gallery::Take("beach closed");
    GuideSubSystem::Instance().DebugStartGuide(2001);
    co_await RealSeconds(2);
    Gallery::Take("beach lesson");
    GuideSubSystem::Instance().HideGuide();
}

TEST(BeachPictures, AreTaken) { Gallery::Visit(wayToTheBeach, LookAtTheBeach, {"--date", "2027-7-1"}); }

}  // namespace
