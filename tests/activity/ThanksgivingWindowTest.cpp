/*
 * Leads from home to the slot machine by a file of steps, and takes pictures of the barn, the
 * machine and the windows around it. The steps run in a folder of their own. The pictures come
 * from a coroutine that enters the room, makes one turn and then reports wins to the event for the
 * windows that follow. The event has to be open on the given date, or the coroutine stops with a
 * failure.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "support/PlayOn.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Await it where its strings are made: the coroutine holds only references to them, and they do
// not outlive that statement.
Routine Look(const std::string& window, const std::string& name) {
    UIManager::Instance().OpenActivityWindow("ThanksGiving/" + window);
    co_await RealSeconds(1.5f);
    Gallery::Take("thanksgiving " + name);
    UIManager::Instance().CloseWindow("ThanksGiving/" + window, true);
    co_await RealSeconds(0.5f);
}

Routine LookAtTheBarn() {
    auto* barn = ActivitySubSystem::Instance().GetActivity<ActivityThanksGiving2021>();
    if (!barn) co_return void(ADD_FAILURE() << "it is closed");
    Videos videos;
    barn->EnterRoom();
    co_await RealSeconds(4);
    Gallery::Take("thanksgiving barn");
    UIManager::Instance().OpenActivityWindow(ActivityThanksGiving2021::SlotWindow);
    co_await RealSeconds(1);
    Gallery::Take("thanksgiving machine");
    SceneObject* spin = SceneObject::FindActive("MiddleGroup/ButtonSpin");
    if (!spin) co_return void(ADD_FAILURE() << "nobody can turn it");
    spin->Get<Button>()->Tap();
    co_await RealSeconds(4);
    Gallery::Take("thanksgiving first prize");
    // The prize is given time to come to its end before the window closes over it.
    co_await RealSeconds(3);
    UIManager::Instance().CloseWindow(ActivityThanksGiving2021::SlotWindow, true);
    // Told to the event alone, with no level played. Six wins grow three pumpkins, one for every
    // second win.
    for (int win = 0; win < 6; ++win) barn->NormalLevelPassed(true);
    UIManager::Instance().OpenWindow(UINameConst::UIGameNormalReward);
    co_await Look("UIThanksGivingRewardSlider", "won level");
    UIManager::Instance().CloseWindow(UINameConst::UIGameNormalReward, true);
    co_await Look("UIThanksGivingGift", "gift shop");
    co_await Look("UIThanksGivingMsgBoxWithTexture", "without pumpkins");
    co_await Look("UIThanksGivingFinishRoom", "last place");
}

TEST(ThanksgivingWindowTest, LeadsFromHomeToItsSlotMachine) {
    // The process id gives each run its own folder, which goes away again after the steps.
    const std::filesystem::path folder = testing::TempDir() + "barn" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    PlayOn("2026-11-10", "tests/activity/thanksgiving.steps", folder);
    std::filesystem::remove_all(folder);
}

TEST(ThanksgivingPictures, AreTaken) {
    Gallery::Visit(
        "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 240\n"
        "tap UIStory/Root/MaskButton\nwait 200\n",
        LookAtTheBarn, {"--date", "2026-11-10"});
}

}  // namespace
