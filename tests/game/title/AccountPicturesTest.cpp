/*
 * Takes pictures of the windows that concern a player's account; nothing in them is compared here.
 * The test writes a settings file and hands LookAround to Gallery::Visit, together with the steps
 * that come before it. LookAround then opens one window after another, and TakeWindow pictures and
 * closes each before the next is opened.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "config/localization/LocalizationManager.h"
#include "protocol/profile.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIChooseProgressController.h"
#include "util/CommonUtils.h"

namespace {

// Both strings are taken by value: a coroutine keeps copies of its parameters in its frame, so
// they last through the waits whatever becomes of the caller's.
Routine TakeWindow(std::string name, std::string path) {
    co_await RealSeconds(1);
    Gallery::Take("account " + name);
    UIManager::Instance().CloseWindow(path, true);
    co_await RealSeconds(1);
}

// This device has won 23 levels.
void AskForProgress(int serversLevels) {
    auto profile = std::make_shared<QuorraKit::Network::API::Protocol::Profile>();
    profile->set_json(R"({"StorageCommon": {"updatedAt": 1798113600000}, "StorageTovel": {"diamond": 1250},
        "StorageM3Game": {"played_level_count": )" +
                      std::to_string(serversLevels) + "}}");
    UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::UIChooseProgress);
    // The cast is to a reference, so a window with another controller throws std::bad_cast here
    // instead of going on with a null pointer.
    dynamic_cast<UIChooseProgressController&>(*window).SetData(profile);
}

void Tell(const char* text) {
    CommonUtils::OpenCommonConfirmWindow(
        {.DescString = LocalizationManager::Instance().GetLocalizedString(text), .HasCloseButton = false});
}

// What the player sees of his account.
Routine LookAround() {
    // The device's side of the comparison, which has to stand before AskForProgress is used: 148
    // levels on the server are more than these 23, and 7 are fewer.
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 23;
    SceneObject& title = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILogin)->Owner();
    title.SetActive(false);  // Its words are those of the language in which it was shown.
    title.SetActive(true);
    co_await RealSeconds(1);
    Gallery::Take("account title");
    for (const char* window : {"Common/UISignIn", "Common/SaveProgress", UINameConst::Settings}) {
        UIManager::Instance().OpenWindow(window);
        // The picture is named by the last part of the path, so "Common/UISignIn" becomes "account
        // UISignIn".
        co_await TakeWindow(std::filesystem::path(window).filename(), window);
    }
    // The first pair spells out its type, and the one in bare braces takes it over.
    for (const auto& [name, levels] : {std::pair("server is further", 148), {"device is further", 7}}) {
        AskForProgress(levels);
        co_await TakeWindow(name, UINameConst::UIChooseProgress);
    }
    // TakeWindow has closed the last choice, so it is opened again. Choosing a side brings a
    // notice; that is pictured and closed first, which leaves the choice beneath for the next
    // picture.
    AskForProgress(7);
    UIManager::Instance()
        .GetOpenedWindowByPath(UINameConst::UIChooseProgress)
        ->SimulateButtonClick("Root/UI/Middle/LeftGroup/Button/Other");
    co_await TakeWindow("sure", UINameConst::UINotice);
    co_await TakeWindow("still open", UINameConst::UIChooseProgress);
    for (const auto& [name, text] : {std::pair("elsewhere", "&key.UI_errmsg_duplicate_login_native"),
                                     {"replaced", "&key.UI_profile_force_use_server_profile_desc"},
                                     {"unreadable", "&key.UI_choose_progress_unreadable"},
                                     {"not signed in", "&key.UI_fb_accesstoken_ru_pwchange_text"}}) {
        Tell(text);
        co_await TakeWindow(name, UINameConst::UINotice);
    }
}

TEST(AccountPictures, AreTaken) {
    // The process number keeps runs at the same time from sharing one file.
    const std::filesystem::path settings = testing::TempDir() + "account" + std::to_string(getpid());
    // The stream is a temporary and closes at the end of this statement, so the settings are
    // written out before the visit begins.
    std::ofstream(settings) << R"({"LocalServices": true})";
    Gallery::Visit("tap AgreeButton\nwait 90\n", LookAround, {"--settings", settings});
    std::filesystem::remove(settings);
}

}  // namespace
