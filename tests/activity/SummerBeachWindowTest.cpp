/*
 * Plays the way from home into the beach event and takes pictures of its windows. The first test
 * runs a file of steps in a folder of its own. The second goes home by a script of taps and hands
 * over to a coroutine, which reports wins to the event and opens one window after the other. As
 * the windows show the state of the event, the wins and the pictures have to keep their order.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/beach/UISummerBeachGetBigRewardController.h"
#include "engine/objects/SceneObject.h"
#include "support/Gallery.h"
#include "support/PlayOn.h"
#include "support/Videos.h"
#include "ui/UIManager.h"

namespace {

// In summer, with enough wins before the first look at home.
constexpr const char* wayToTheBeach =
    "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\n"
    "tap BtnDisplayReturn/BtnDisplayReturn\nwait 120\ntap UIStory/Root/MaskButton\nwait 200\n";

// The names are references, and a coroutine does not copy what they refer to. Await it in the
// statement that makes the strings, as they are gone after it.
Routine Look(const std::string& window, const std::string& name) {
    UIManager::Instance().OpenActivityWindow("SummerBeach/" + window);
    co_await RealSeconds(2.5f);
    Gallery::Take("beach " + name);
    UIManager::Instance().CloseWindow("SummerBeach/" + window, true);
    co_await RealSeconds(0.5f);
}

Routine LookAtTheBeach() {
    Gallery::Take("beach at home");
    auto* beach = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
    if (!beach) {
        ADD_FAILURE() << "it is closed";
        co_return;
    }
    Videos videos;
    beach->ActivityLevelPassed(true);
    co_await Look("UISummerBeachNewTile", "window");
    co_await Look("UISummerBeachNewTilePreview", "tiles");
    co_await Look("UISummerBeachGetReward", "first win");
    // Two more wins complete the group of three, so the same window now shows the third win and
    // the beach is closed for the last picture.
    beach->ActivityLevelPassed(true);
    beach->ActivityLevelPassed(true);
    co_await Look("UISummerBeachGetReward", "third win");
    co_await Look("UIFailureConcern", "comfort");
    UISummerBeachGetBigRewardController::Show(beach->TileID(), {});
    co_await RealSeconds(1);
    Gallery::Take("beach whole set");
    UIManager::Instance().CloseWindow("SummerBeach/UISummerBeachGetBigReward", true);
    co_await RealSeconds(1);

    SceneObject* levels = SceneObject::FindActive("MsgUI/BtnActivity");
    if (!levels) co_return void(ADD_FAILURE() << "its button is missing");
    beach->UpdatePlayBtn(*levels);
    beach->ShowEnterLevelTip(*levels);
    co_await RealSeconds(1);
    Gallery::Take("beach closed");
}

TEST(SummerBeachWindowTest, LeadsFromHomeIntoItsFirstLevel) {
    // The process id keeps runs at the same time out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + "beach" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    PlayOn("2027-7-1", "tests/activity/summer_beach.steps", folder);
    std::filesystem::remove_all(folder);
}

TEST(BeachPictures, AreTaken) { Gallery::Visit(wayToTheBeach, LookAtTheBeach, {"--date", "2027-7-1"}); }

}  // namespace
