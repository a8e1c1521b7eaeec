/*
 * Takes pictures of scenes, lessons and some windows by starting them directly instead of waiting
 * for the occasions that bring them up in play. A script of taps and waits leads to the right
 * place, and the routine takes over from there. Windows that a routine opens are closed after
 * their picture, so that they don't lie over the next one.
 */
#include <gtest/gtest.h>

#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/system/Program.h"
#include "home/rooms/RoomManager.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Every line of every scene, when it can be read.
Routine ShowScenes() {
    auto& windows = UIManager::Instance();
    for (const StoryDataConfig& line : StoryDataConfigManager::Instance().GetAllStoryData()) {
        // A line with a trigger begins a scene and is started by its id. One without a trigger is
        // reached by a tap from the line before, so the table has to keep the lines of a scene
        // together and in order.
        if (line.triggerType != StoryTriggerType::None)
            StorySubSystem::Instance().DEBUG_StartStory(line.id);
        else
            windows.GetOpenedWindowByPath(UINameConst::UIStory)->SimulateButtonClick("Root/MaskButton");
        co_await Seconds(1.5f);
        Gallery::Take("scene " + std::to_string(line.id));
        // No further line follows an id of 0 or less, so the window is closed and the next scene
        // starts with a new one.
        if (line.next_id <= 0) windows.CloseWindow(UINameConst::UIStory, true);
    }
    for (const char* window : {UINameConst::UINameEdit, UINameConst::UIBluePrint}) {
        windows.OpenWindow(window);
        co_await Seconds(1.5f);
        // The first six characters of the window's path are left out of the picture's name, so a
        // window added to this list needs a path at least that long.
        Gallery::Take(std::string("window ").append(window + 6));
        windows.CloseWindow(window, true);
    }
}

Routine ShowLesson(int step) {
    GuideSubSystem& guide = GuideSubSystem::Instance();
    guide.DebugStartGuide(step);
    co_await Seconds(1);
    Gallery::Take("lesson " + std::to_string(step));
    // Each lesson is hidden after its picture, so that the next one starts without it.
    guide.HideGuide();
}

// The lessons that can be shown around the first board.
Routine ShowLessons() {
    GuideSubSystem::Instance().Init();
    for (const int step : {1011, 1012, 1013, 1041, 1042, 1101, 1021, 1990103, 990201})
        co_await ShowLesson(step);
    auto& windows = UIManager::Instance();
    // This window has to be open before lesson 1102 starts, and it stays until the picture is
    // taken.
    windows.OpenWindow(UINameConst::UIResurrect)->Call("SetGuideParam", "FreeOnly");
    co_await ShowLesson(1102);
    windows.CloseWindow(UINameConst::UIResurrect, true);
}

// Those that lead through the home.
Routine ShowLessonsAtHome() {
    auto& windows = UIManager::Instance();
    co_await ShowLesson(1061);
    co_await ShowLesson(1001);
    UIWindow* room = windows.GetOpenedWindowByPath(UINameConst::UIDecorationMain);
    // Lesson 1002 comes after a press on the bubble of place 400101. PressBack then leaves what
    // the press opened, before the list of rooms comes up.
    room->Call("GuideClickBubble", "400101");
    co_await ShowLesson(1002);
    Program::PressBack();
    co_await Seconds(1);
    RoomManager::Instance().UnLockRoom(2);
    windows.OpenWindow(UINameConst::UIChoseRoom, {2});
    co_await ShowLesson(1051);
    windows.CloseWindow(UINameConst::UIChoseRoom, true);
    co_await Seconds(1);
}

TEST(StoryPictures, ShowEveryLine) {
    Gallery::Visit(
        "tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 200\ntap Root/MaskButton\nwait "
        "100\n",
        ShowScenes);
}

TEST(StoryPictures, ShowTheLessons) { Gallery::Visit("wait 300\n", ShowLessons, {"--level", "10001"}); }

TEST(StoryPictures, ShowTheLessonsAtHome) { Gallery::Visit(Gallery::WayHome, ShowLessonsAtHome); }

}  // namespace
