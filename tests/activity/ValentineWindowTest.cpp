/*
 * Leads the player from home into the Valentine event's room and takes a picture of each window on
 * the way. One test plays a list of steps from a file in a folder of its own. The other gives the
 * gallery a way to the event and a routine that opens and closes the windows one after another.
 * The activity gives most of their names, so it has to be open on the date that is passed.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/valentine/ActivityValentine2022.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "support/PlayOn.h"
#include "support/Store.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// In February, with enough wins before the first look at home.
constexpr const char* wayToTheEvent =
    "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\n"
    "tap Root/CloseButton\nwait 120\ntap UIStory/Root/MaskButton\nwait 200\n";

// The picture is named after what follows the first "UI", so "ValentineDay/UIValentineNoDiamond"
// becomes "ValentineNoDiamond".
Routine Look(const std::string& window) {
    UIManager::Instance().OpenActivityWindow(window);
    co_await RealSeconds(1.5f);
    Gallery::Take(window.substr(window.find("UI") + 2));
    UIManager::Instance().CloseWindow(window, true);
    co_await RealSeconds(0.5f);
}

Routine LookAtValentine() {
    Gallery::Take("ValentineDay at home");
    auto* event = ActivitySubSystem::Instance().GetActivity<ActivityValentine2022>();
    // ASSERT_TRUE would leave with a plain return, which a coroutine can't contain.
    if (!event) co_return void(ADD_FAILURE() << "it is closed");
    co_await Look(event->event.Window("Begin"));
    event->EnterRoom();
    // Short enough to catch the curtain; the three seconds below let it pass.
    co_await RealSeconds(0.45f);
    Gallery::Take("ValentineDay curtain");
    co_await RealSeconds(3);
    UIManager::Instance().CloseWindow(UINameConst::UIBattlePass, true);
    co_await RealSeconds(1);
    Gallery::Take("ValentineDay room");
    // It has a name so that it lives until the routine ends and covers the windows that follow.
    const Videos videos;
    co_await Look(event->event.Window("Gift"));
    co_await Look(event->event.Window("FinishRoom"));
    co_await Look("ValentineDay/UIValentineNoDiamond");

    event->NormalLevelPassed(true);
    UIManager::Instance().OpenWindow(UINameConst::UIGameNormalReward);
    co_await RealSeconds(3);
    Gallery::Take("ValentineDay won level");
    UIManager::Instance().CloseWindow(UINameConst::UIGameNormalReward, true);
}

TEST(ValentineWindowTest, LeadsFromHomeIntoItsRoom) {
    // The process id keeps two runs at the same time out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + "valentine" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    PlayOn("2027-2-1", "tests/activity/valentine.steps", folder);
    std::filesystem::remove_all(folder);
}

TEST(ValentinePictures, AreTaken) { Gallery::Visit(wayToTheEvent, LookAtValentine, {"--date", "2027-2-1"}); }

}  // namespace
