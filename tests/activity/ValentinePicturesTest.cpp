/*
 * Takes pictures of the Valentine event from its first window to the reward of a won level. A
 * script leads home on the first of February, then a coroutine opens the windows, enters the room
 * and wins a level. The names of most windows are asked of the event itself.
 */
#include <gtest/gtest.h>

#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/valentine/ActivityValentine2022.h"
#include "storage/resources/UserData.h"
#include "support/EventPictures.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// In February, with enough wins before the first look at home.
constexpr const char* wayToTheEvent =
    "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\n"
    "wait 120\ntap UIStory/Root/MaskButton\ntap Root/CloseButton\n"
    "tap UIBattlePass/Root/ButtonClose\nwait 200\n";

Routine LookAtValentine() {
    Gallery::Take("ValentineDay at home");
    auto* event = ActivitySubSystem::Instance().GetActivity<ActivityValentine2022>();
    if (!event) co_return void(ADD_FAILURE() << "it is closed");
    co_await LookAtWindow(event->event.Window("Begin"), "ValentineDayBegin");
    event->EnterRoom();
    // Short on purpose: the curtain is still to be seen. The next wait lets it go before the room
    // is pictured.
    co_await RealSeconds(0.45f);
    Gallery::Take("ValentineDay curtain");
    co_await RealSeconds(3);
    // It could lie over the room otherwise.
    UIManager::Instance().CloseWindow(UINameConst::UIBattlePass, true);
    co_await RealSeconds(1);
    Gallery::Take("ValentineDay room");
    const Videos videos;
    co_await LookAtWindow(event->event.Window("Gift"), "ValentineDayGift");
    co_await LookAtWindow(event->event.Window("FinishRoom"), "ValentineDayFinishRoom");
    co_await LookAtWindow("ValentineDay/UIValentineNoDiamond", "ValentineNoDiamond");

    // Won before the window opens, so that there is a level whose reward it can show.
    WinLevel();
    UIManager::Instance().OpenWindow(UINameConst::UIGameNormalReward);
    co_await RealSeconds(3);
    Gallery::Take("ValentineDay won level");
    UIManager::Instance().CloseWindow(UINameConst::UIGameNormalReward, true);
}

TEST(ValentinePictures, AreTaken) { Gallery::Visit(wayToTheEvent, LookAtValentine, {"--date", "2027-2-1"}); }

}  // namespace
