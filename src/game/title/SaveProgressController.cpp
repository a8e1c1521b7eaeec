/*
 * Binds a guest's account to Facebook or Apple and then leads him into the home. A button hands
 * its preparation to GoHome, and the result goes to a Bind method, which opens the waiting window
 * and asks AccountManager. Answer takes the reply: it closes the waiting window and either goes on
 * or reports the failure. The static methods need no open window of this class; the window itself
 * only adds the buttons and their rewards.
 */
#include "game/title/SaveProgressController.h"

#include <memory>

#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "game/scenes/ClientMgr.h"
#include "network/account/AccountManager.h"
#include "network/account/AppleAccountSubSystem.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/SDK.h"
#include "storage/resources/ItemData.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIItemData.h"
#include "ui/popups/WaitingManager.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(SaveProgressController);

constexpr const char *facebookButton = "Root/FBSignButton", *appleButton = "Root/AppleSignButton";

// The answer to a binding: what is told when it fails, and where it leads.
Callback<bool> Answer(const char* failure, const char* notice, Callback<> bound) {
    // The capture copies the pointers, not the texts, so both strings must live until the reply
    // comes; the callers pass literals.
    return [=](bool isBound) {
        // Closed before the result is looked at, so that neither outcome leaves the waiting window
        // open.
        WaitingManager::Instance().CloseWindow();
        if (isBound) return bound();
        CommonUtils::SendFireBaseEvent(failure, AccountManager::Instance().LastErrorMessage);
        CommonUtils::OpenCommonConfirmWindow(
            {.TitleText = "UI_panel_small_title_notice_text",
             .DescString = LocalizationManager::Instance().GetLocalizedString(notice)});
    };
}

Callback<> GoHome(Callback<> prepare) {
    return [prepare] {
        // Runs only after a successful binding, and before the world is entered, so that what it
        // sets up is there by then.
        prepare();
        SaveProgressController::SendLoginEvent();
        ClientMgr::Instance().BeforeEnterWorld(std::make_shared<EnterWorldParm>());
    };
}

}  // namespace

void SaveProgressController::PrivateAwake() {
    BindWayOut("Root/close", Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
    // Each button shows only where its way of signing in is offered.
    CommonUtils::SetVisible(BindEvent(facebookButton, [] { SignInWithFacebook({}); }),
                            SDK::Instance().loginService);
    CommonUtils::SetVisible(BindEvent(appleButton, [] { SignInWithApple({}); }),
                            AppleAccountSubSystem::Instance().SupportAppleLogin());
}

void SaveProgressController::OnOpenWindow(const Args&) {
    const auto& settings = MainDataConfigManager::Instance().GlobalConfig();
    ShowReward(facebookButton, settings.link_fb_reward);
    ShowReward(appleButton, settings.link_apple_reward);
}

// Only the first thing of a list has room there.
void SaveProgressController::ShowReward(const std::string& button, const std::string& reward) {
    SceneObject* place = GetItem(button + "/Reward");
    CommonUtils::SetVisible(place, !reward.empty());
    // An empty reward has to stop here, since front() needs at least one item in the list.
    if (place && !reward.empty())
        UIItemData(place, {}, {}, "AmountText")
            .SetData(ItemData::ParseList(reward).front(), UIItemData::Added, false, false);
}

void SaveProgressController::BindFacebook(Callback<> bound) {
    WaitingManager::Instance().OpenWindow();
    AccountManager::Instance().BindFacebook(
        Answer("FaceBook_Bind_Fail", "&key.UI_fb_accesstoken_ru_pwchange_text", std::move(bound)));
}

void SaveProgressController::BindApple(Callback<> bound) {
    WaitingManager::Instance().OpenWindow();
    AccountManager::Instance().BindApple(
        Answer("Apple_Bind_Fail", "&key.UI_Apple_accesstoken_ru_pwchange_text", std::move(bound)));
}

void SaveProgressController::SignInWithFacebook(Callback<> prepare) {
    BindFacebook(GoHome(std::move(prepare)));
}
void SaveProgressController::SignInWithApple(Callback<> prepare) { BindApple(GoHome(std::move(prepare))); }

void SaveProgressController::SendLoginEvent() {
    // Without the plugin nothing is sent, and the login goes on.
    if (AdjustPlugin* adjust = SDK::Instance().adjustPlugin) adjust->TrackEvent("social_login", 0, "{}");
}
