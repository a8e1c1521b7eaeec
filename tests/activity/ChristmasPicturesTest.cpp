/*
 * Takes pictures of the Christmas event in the running game, for somebody to look at. A script of
 * taps and waits leads a new player past the greetings to his home, then LookAtChristmas goes
 * through the windows, the room and a level by calling the event directly. It checks little by
 * itself: it fails only where the event or its list can't be found. The waits let movements end
 * before a picture is taken.
 */
#include <gtest/gtest.h>

#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "levelwindows/victory/AfterWin.h"
#include "support/EventPictures.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// In December, with enough wins before the first look at home.
constexpr const char* wayToTheEvent =
    "tap AgreeButton\nwait 60\nwins 30\ntap ButtonGroup/PlayButton\ntap SkipButton\n"
    "wait 120\ntap UIStory/Root/MaskButton\ntap Root/CloseButton\n"
    "tap UIBattlePass/Root/ButtonClose\nwait 200\n";

Routine LookAtLesson(int step) {
    // The lesson is started by its number, whatever he has learnt before, and hidden again so that
    // it doesn't cover the next picture.
    GuideSubSystem::Instance().DebugStartGuide(step);
    co_await RealSeconds(1.5f);
    Gallery::Take("Christmas lesson " + std::to_string(step));
    GuideSubSystem::Instance().HideGuide();
}

Routine LookAtChristmas() {
    constexpr int fireplace = 4990202;
    auto* event = ActivitySubSystem::Instance().GetActivity<ActivityChristmas2021>();
    // Everything below uses the event, so the routine ends here. The cast to void lets the failure
    // be reported in the same statement.
    if (!event) co_return void(ADD_FAILURE() << "it is closed");
    co_await LookAtWindow(event->event.Window("Begin"), "ChristmasBegin");
    co_await RealSeconds(1);
    // The season's window would lie over the lesson and has to go first.
    UIManager::Instance().CloseWindow(UINameConst::UIBattlePass, true);
    co_await RealSeconds(1);
    co_await LookAtLesson(4990201);
    event->EnterRoom();
    co_await RealSeconds(4);
    UIManager::Instance().CloseWindow(event->event.Window("Help"), true);  // It comes up at his first visit.
    co_await RealSeconds(1);
    co_await LookAtLesson(4990202);
    SceneObject* place = SceneObject::FindActive("ChristmasItem_" + std::to_string(fireplace));
    if (!place) co_return void(ADD_FAILURE() << "its list is missing");
    // Calls what the button does, without a place on the screen, so nothing that lies above can
    // catch the tap.
    place->Find("Button")->Get<Button>()->tapped();
    co_await RealSeconds(1);
    Gallery::Take("Christmas room");
    // Lives until the routine ends, so it also covers the reward windows after the level.
    const Videos videos;
    for (const char* window : {"Gift", "Help", "FinishRoom", "VersionUpdateReward"})
        co_await LookAtWindow(event->event.Window(window), std::string("Christmas") + window);

    event->PlayNode(fireplace);
    co_await RealSeconds(4);
    Gallery::Take("Christmas level");
    // The fireplace has two levels. The first win leaves one to play, the second finishes the
    // place, and the reward window is looked at after both.
    event->ActivityLevelPassed(true);
    co_await LookAtWindow(event->event.Window("GetReward"), "ChristmasGetReward");
    event->ActivityLevelPassed(true);
    co_await LookAtWindow(event->event.Window("GetReward"), "ChristmasGetReward");
    AfterWin::GoHome(0);
    co_await RealSeconds(3);
}

TEST(ChristmasPictures, AreTaken) {
    // The date lies within the event, and the thirty wins of the script come before the first look
    // at home.
    Gallery::Visit(wayToTheEvent, LookAtChristmas, {"--date", "2026-12-10"});
}

}  // namespace
