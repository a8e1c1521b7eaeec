#include <gtest/gtest.h>

#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Every line of every scene, when it can be read.
Routine ShowScenes() {
    auto& windows = UIManager::Instance();
    for (const StoryDataConfig& line : StoryDataConfigManager::Instance().GetAllStoryData()) {
        if (line.triggerType != StoryTriggerType::None)
            StorySubSystem::Instance().DEBUG_StartStory(line.id);
        else
            windows.GetOpenedWindowByPath(UINameConst::UIStory)->SimulateButtonClick("Root/MaskButton");
        co_await Seconds(1.5f);
        Gallery::Take("scene " + std::to_string(line.id));
        if (line.next_id <= 0) windows.CloseWindow(UINameConst::UIStory, true);
    }
    for (const char* window : {UINameConst::UINameEdit, UINameConst::UIBluePrint}) {
        windows.OpenWindow(window);
        co_await Seconds(1.5f);
        Gallery::Take(std::string("window ").append(window + 6));
        windows.CloseWindow(window, true);
    }
}

// The lessons that can be shown around the first board.
Routine ShowLessons() {
    GuideSubSystem& guide = GuideSubSystem::Instance();
    guide.Init();
    for (const int step : {1011, 1012, 1013, 1041, 1042, 1101, 1021, 1990103, 990201}) {
        guide.DebugStartGuide(step);
        co_await Seconds(1);
        Gallery::Take("lesson " + std::to_string(step));
        guide.HideGuide();
    }
}

TEST(StoryPictures, ShowEveryLine) {
    Gallery::Visit(
        "tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 200\ntap Root/MaskButton\nwait "
        "100\n",
        ShowScenes);
}

TEST(StoryPictures, ShowTheLessons) {
    Gallery::Visit("wait 300\n", ShowLessons, {"--level", "10001"});
}

}  // namespace
