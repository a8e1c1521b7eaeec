/*
 * Takes pictures of windows in the running game, to be looked at rather than compared.
 * Gallery::Visit gets a script of steps and a routine; the routine opens a window, waits in real
 * time until it rests, takes the picture under a name and closes the window again. One test goes
 * through a list of views, the other shows the consent window with a settings file of its own.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "config/localization/LocalizationManager.h"
#include "network/PrivacyModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/resources/ResData.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "ui/UIInterface.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

namespace {

std::string Words(const char* key) { return LocalizationManager::Instance().GetLocalizedString(key); }

// Opens one after the other, and takes its picture when it rests.
Routine LookAround() {
    // A fixed number, so that the player's id doesn't differ from one run to the next.
    StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId = 20261224;
    // Gives back a function instead of opening at once, because a view must not open before its
    // turn in the loop below.
    const auto open = [](const char* path) { return [path] { UIManager::Instance().OpenWindow(path); }; };
    struct View {
        const char* name;
        const char* window;
        std::function<void()> open;
    };
    const View views[] = {
        {"home", "", [] {}},
        {"settings", UINameConst::Settings,
         [] {  // As they are on a desktop that shows notices.
             UIWindow* settings = UIManager::Instance().OpenWindow(UINameConst::Settings);
             settings->Owner().Find("Root/ButtonGroupBottom/NotificationButton")->SetActive(true);
         }},
        {"languages", UINameConst::UILanguage, open(UINameConst::UILanguage)},
        {"languages to tick", UINameConst::UIChooseLanguage, open(UINameConst::UIChooseLanguage)},
        {"message", UINameConst::UIMsgBox,
         [] {
             UIInterface::PopupInfo box;
             box.content = Words("&key.UI_no_internet_tips");
             box.txtOk = Words("&key.UI_button_retry_text");
             box.txtCancel = Words("&key.UI_button_no");
             box.showCancel = true;
             UIInterface::Instance().ShowMsgBox(box);
         }},
        {"rewards", UINameConst::UIGetReward,
         [] {
             // Three rewards, parted by #, each of them a pair of numbers.
             UIGetRewardController::Show(CommonUtils::ConvertString2CommonResData("201,50#101,5#302,3600"),
                                         {}, {UserData::Reason::ITEM_CHANGE_REASON_GAMEINIT});
         }},
        {"notice above the curtain", UINameConst::UINotice,
         [] {
             // The curtain has to be up before the notice opens above it. The loop closes only the
             // notice, so this view comes last: the curtain would cover the ones after it.
             UITransitionController::Show({});
             // The title is handed over as a key, while the description has to be looked up first.
             CommonUtils::OpenCommonConfirmWindow({.TitleText = "&key.UI_panel_small_title_notice_text",
                                                   .DescString = Words("&key.UI_download_resources_error"),
                                                   .HasCancelButton = true});
         }},
    };
    for (const View& view : views) {
        view.open();
        co_await RealSeconds(2);
        Gallery::Take(view.name);
        // Ends the window instead of hiding it, so that it isn't in the next picture.
        UIManager::Instance().CloseWindow(view.window, true);
    }
    // Takes away the curtain that the last view has left, and the wait lets it finish before the
    // routine ends.
    UITransitionController::CurInstance()->TryClose({});
    co_await RealSeconds(2);
}

TEST(WindowPictures, AreTaken) { Gallery::Visit(Gallery::WayHome, LookAround); }

// The name is taken by value on purpose: the routine pauses, and a reference to the caller's
// temporary string would be dead when it goes on.
Routine LookAtConsent(std::string name) {
    UIManager::Instance().CloseWindow("PrivacyPolicy", true);  // It speaks the language before.
    co_await RealSeconds(1);
    // The window was closed for good above and the second has let it go, so this builds it anew
    // with the words of the present language.
    PrivacyModel::Instance().TryToShowPrivacy();
    co_await RealSeconds(1);
    Gallery::Take(name);
}

// In all languages: it says more when somebody beyond the device hears of the player.
TEST(WindowPictures, ShowWhatThePlayerAgreesTo) {
    // The process id keeps runs that go on side by side from sharing, and removing, one file.
    const std::string settings = testing::TempDir() + "listeners" + std::to_string(getpid());
    // The stream is a temporary, so the file is written and closed at the end of this statement,
    // before the game reads it.
    std::ofstream(settings) << R"({"LocalServices": true})";
    // The 0 keeps a value that is set already, so a run can be limited to fewer languages from
    // outside.
    setenv("PICTURE_LANGUAGES", "en,de,fr,pt,es,it,ru,kr,jp,zht", 0);
    Gallery::Visit("wait 120\n", [] { return LookAtConsent("consent with listeners"); },
                   {"--settings", settings});
    std::filesystem::remove(settings);
}

}  // namespace
