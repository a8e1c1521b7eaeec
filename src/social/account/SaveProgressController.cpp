#include "social/account/SaveProgressController.h"

#include <memory>

#include "config/localization/LocalizationManager.h"
#include "home/visit/StateInHome.h"
#include "network/account/AccountManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/SDK.h"
#include "scenes/Attention.h"
#include "scenes/ClientMgr.h"
#include "ui/Global.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIChooseProgressController.h"
#include "util/CommonUtils.h"

namespace {

// The window in which the player has asked to sign in, as long as he waits for what comes of it.
Ref<UIWindow> asksIn;

// Whether the player hasn't gone anywhere else since.
bool IsStillThere() { return asksIn && asksIn->IsWindowOpened() && !SceneFsm::Instance().IsChanging(); }

// The time for an answer begins when the player is back from the service's own window: typing a password
// takes longer.
void Wait() {
    if (IsStillThere()) Global::ShowUIWaiting(30, [] { asksIn = nullptr; });
}

// Whether the player was still waiting.
bool EndWait() {
    const bool isAwaited = IsStillThere();
    asksIn = nullptr;
    if (isAwaited) Global::HideUIWaiting();
    return isAwaited;
}

// `bound` hears whether the player was still waiting. One who has changed his mind needs no notice.
void SignIn(UIWindow& window, void (AccountManager::*bind)(Callback<bool>, Callback<>, Callback<>),
            const char* failure, const char* notice, Callback<bool> bound) {
    const auto answered = [=](bool isBound) {
        const bool isAwaited = EndWait();
        if (isBound) {
            StateInHome::Instance().ExternalCheck();  // The home has a present for the player.
            return bound(isAwaited);
        }
        CommonUtils::SendFireBaseEvent(failure, AccountManager::Instance().LastErrorMessage);
        const auto tell = [notice] {
            CommonUtils::OpenCommonConfirmWindow(
                {.TitleText = "UI_panel_small_title_notice_text",
                 .DescString = LocalizationManager::Instance().GetLocalizedString(notice)});
            return true;
        };
        if (isAwaited)
            tell();
        else
            Attention::Note("sign-in", tell);
    };
    asksIn = &window;
    (AccountManager::Instance().*bind)(answered, EndWait, Wait);
}

void WithFacebook(UIWindow& window, Callback<bool> bound) {
    SignIn(window, &AccountManager::BindFacebook, "FaceBook_Bind_Fail",
           "&key.UI_fb_accesstoken_ru_pwchange_text", std::move(bound));
}

void WithApple(UIWindow& window, Callback<bool> bound) {
    SignIn(window, &AccountManager::BindApple, "Apple_Bind_Fail",
           "&key.UI_Apple_accesstoken_ru_pwchange_text", std::move(bound));
}

// A player who does something else by now isn't taken away from it.
Callback<bool> GoHome(Callback<> prepare) {
    return [prepare](bool isAwaited) {
        SaveProgressController::SendLoginEvent();
        if (!isAwaited) return;
        prepare();
        ClientMgr::Instance().BeforeEnterWorld();
    };
}

}  // namespace

void SaveProgressController::BindFacebook(UIWindow& window, Callback<> bound) {
    WithFacebook(window, [bound](bool) { bound(); });
}

void SaveProgressController::SignInWithFacebook(UIWindow& window, Callback<> prepare) {
    WithFacebook(window, GoHome(prepare));
}

void SaveProgressController::SignInWithApple(UIWindow& window, Callback<> prepare) {
    WithApple(window, GoHome(prepare));
}

bool SaveProgressController::IsAwaited() {
    return IsStillThere() && (Global::IsUIWaiting() || UIChooseProgressController::IsOpenWindow());
}

void SaveProgressController::SendLoginEvent() {
    if (AdjustPlugin* adjust = SDK::Instance().adjustPlugin) adjust->TrackEvent("social_login", 0, "{}");
}
