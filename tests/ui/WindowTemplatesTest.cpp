#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/ui/Image.h"
#include "home/visit/StateInHome.h"
#include "levelwindows/LevelWindow.h"
#include "scenes/Attention.h"
#include "support/PlayedGame.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr const char* templates = "content/templates";

// Every window that has a template and a class, by its path.
std::vector<std::string> PathsBelow(const std::string& folder) {
    std::vector<std::string> paths;
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(std::filesystem::path(templates) / folder)) {
        const std::string path =
            file.path().lexically_relative(std::filesystem::path(templates) / folder).replace_extension();
        if (file.is_regular_file() && UIManager::HasClass(path)) paths.push_back(path);
    }
    return paths;
}

// Where the player is, what he waits for, and what he has to agree to.
bool StaysAtBack(const std::string& path) {
    static const std::set<std::string> staying = {UINameConst::UILogin,
                                                  UINameConst::UIMainGroup,
                                                  UINameConst::UICurrencyGroup,
                                                  UINameConst::UIDecorationMain,
                                                  UINameConst::UIGameMain,
                                                  UINameConst::UIBubble,
                                                  UINameConst::UIBubbleNew,
                                                  UINameConst::UITileEffect,
                                                  UINameConst::UIGameSuccess,
                                                  UINameConst::UIGameOpenBox,
                                                  UINameConst::UIGetReward,
                                                  UINameConst::UIGetRewardInt,
                                                  UINameConst::UIMasterCardReward,
                                                  UINameConst::UISafeBoxReward,
                                                  UINameConst::UIShopMasterReward,
                                                  UINameConst::UITransition,
                                                  UINameConst::UIThanksGivingTransition,
                                                  UINameConst::UIChristmasTransition,
                                                  UINameConst::UIValentineTransition,
                                                  UINameConst::UITouchMask,
                                                  UINameConst::UIWaiting,
                                                  UINameConst::UIChooseProgress,
                                                  "Common/Waiting",
                                                  "Home/FlyMain",
                                                  "Home/UIPublicTextFly",
                                                  "PrivacyPolicy"};
    return staying.contains(path);
}

// This game has no advertising, and must not look as if it lacked some. A few windows are there for videos
// alone, and nothing leads to them.
bool SpeaksOfVideos(const UIWindow& window) {
    static const std::set<std::string> forVideos = {UINameConst::UILevelWinRVBox, UINameConst::UISpinAdReward,
                                                    UINameConst::UIRVMarket, "Shop/UIGift7"};
    return !forVideos.contains(window.WindowName()) &&
           std::ranges::any_of(window.Owner().GetAll<Image>(), [](const Image* image) {
               return image->Owner().IsActive() && image->sprite.name == "icon_video";
           });
}

Routine OpenAndClose(std::vector<std::string> paths) {
    StateInHome::Instance().Checks = {};  // Whatever the home brings up would be taken for one of them.
    for (const std::string& path : paths) {
        for (int time = 1; time <= 2; ++time) {
            UIWindow* window = UIManager::Instance().OpenWindow(path);
            EXPECT_TRUE(window) << path;
            const Ref<UIWindow> opened = window;
            co_await Seconds(0.5f);
            if (opened) EXPECT_FALSE(SpeaksOfVideos(*opened)) << path;
            if (dynamic_cast<LevelWindow*>(opened.Get()))
                EXPECT_TRUE(Attention::IsCovered()) << path << ": the level under it goes on";
            if (time == 2) {
                Program::PressBack();
                co_await Seconds(0.5f);
                if (opened && opened->IsWindowOpened() && !StaysAtBack(path)) {
                    Program::PressBack();  // The first one has only ended his typing, or it leaves slowly.
                    co_await Seconds(1);
                }
                const bool isOpen = opened && opened->IsWindowOpened();
                EXPECT_EQ(isOpen, StaysAtBack(path)) << path << ": has it a way out for the back key?";
                UIManager::Instance().CloseWindow(UINameConst::UIMsgBox, true);  // Does he want to leave?
            }
            if (opened) opened->CloseWindowWithinUIMgr(true);
            co_await Seconds(0.5f);
            EXPECT_FALSE(opened) << path << " doesn't close";
        }
    }
}

// At home, in the real game, each window is opened without arguments, while a season runs. Whatever one of
// them misses is an error line. The back key leaves it the second time.
TEST(WindowTemplates, HaveAllThatTheirWindowsLookFor) {
    std::vector<std::string> paths = PathsBelow("Prefabs/UI");
    std::ranges::copy(PathsBelow("Loading"), std::back_inserter(paths));
    EXPECT_GE(paths.size(), 3);
    Steps::Register("windows", [&](const std::string&) { return [&] { return OpenAndClose(paths); }; });

    PlayedGame().Play(
        "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 20\n"
        "wait 120\ntap UIStory/Root/MaskButton\nwait 300\nwindows\n");
}

}  // namespace
