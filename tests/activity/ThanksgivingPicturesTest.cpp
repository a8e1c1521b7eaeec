/*
 * Takes pictures of the Thanksgiving event: its barn, the blueprint, two turns of the slot machine
 * and the smaller windows. A script of taps and wins leads home on a day in November, then the
 * coroutine works the event through its real buttons. The waits between a tap and a picture give
 * the animations their time, and both turns happen in one opening of the machine's window.
 */
#include <gtest/gtest.h>

#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "storage/resources/UserData.h"
#include "support/EventPictures.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugSwitches.h"

namespace {

Routine LookAtTheBarn() {
    auto* barn = ActivitySubSystem::Instance().GetActivity<ActivityThanksGiving2021>();
    if (!barn) co_return void(ADD_FAILURE() << "it is closed");
    // Both live until the routine ends, so they cover all that is opened below.
    const Store store;
    const Videos videos;
    barn->EnterRoom();
    co_await RealSeconds(4);
    Gallery::Take("thanksgiving barn");
    SceneObject::FindActive("RightButtonActivityRoom/BtnBlueprint")->Get<Button>()->Tap();
    co_await RealSeconds(3);
    Gallery::Take("thanksgiving blueprint");
    UIManager::Instance().CloseWindow(UINameConst::UIBluePrint, true);
    co_await RealSeconds(1);
    UIManager::Instance().OpenActivityWindow(ActivityThanksGiving2021::SlotWindow);
    co_await RealSeconds(1);
    Gallery::Take("thanksgiving machine");
    // In some languages later he has got it.
    if (SceneObject* present = SceneObject::FindActive("FirstPrizeGroup/Icon")) present->Get<Button>()->Tap();
    co_await RealSeconds(1);
    Gallery::Take("thanksgiving present ahead");
    // Kept for both turns, which is fine only as long as the machine's window stays open between
    // them.
    SceneObject* spin = SceneObject::FindActive("MiddleGroup/ButtonSpin");
    if (!spin) co_return void(ADD_FAILURE() << "nobody can turn it");
    spin->Get<Button>()->Tap();
    co_await RealSeconds(4);
    Gallery::Take("thanksgiving first prize");
    // The first turn is left to run out before the button is tapped again.
    co_await RealSeconds(3);
    // Set only now, so that the first turn is as a player would have it and the second one is
    // steered.
    DebugSwitches::DebugThanksGivingSlotHit = true;
    DebugSwitches::DebugThanksGivingSlotToFur = 0;
    spin->Get<Button>()->Tap();
    co_await RealSeconds(4);
    Gallery::Take("thanksgiving second prize");
    co_await RealSeconds(3);
    UIManager::Instance().CloseWindow(ActivityThanksGiving2021::SlotWindow, true);
    // Every second win grows a pumpkin, so six of them grow three, fewer than the four that a day
    // allows.
    for (int win = 0; win < 6; ++win) WinLevel();
    // Stays open under the slider's window, which is pictured on top of it, and is closed after
    // it.
    UIManager::Instance().OpenWindow(UINameConst::UIGameNormalReward);
    co_await LookAtWindow("ThanksGiving/UIThanksGivingRewardSlider", "thanksgiving won level");
    UIManager::Instance().CloseWindow(UINameConst::UIGameNormalReward, true);
    co_await LookAtWindow("ThanksGiving/UIThanksGivingGift", "thanksgiving gift shop");
    co_await LookAtWindow("ThanksGiving/UIThanksGivingMsgBoxWithTexture", "thanksgiving without pumpkins");
    co_await LookAtWindow("ThanksGiving/UIThanksGivingFinishRoom", "thanksgiving last place");
}

TEST(ThanksgivingPictures, AreTaken) {
    Gallery::Visit(
        "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 240\n"
        "tap UIStory/Root/MaskButton\ntap UIBattlePass/Root/ButtonClose\nwait 200\n",
        LookAtTheBarn, {"--date", "2026-11-10"});
}

}  // namespace
