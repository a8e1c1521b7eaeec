#include <algorithm>
#include <utility>

#include "assets/DownloadManager.h"
#include "assets/FilePathTools.h"
#include "assets/VersionManager.h"
#include "config/localization/GameTextUtils.h"
#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "core/events/SDKEvents.h"
#include "engine/time/Clock.h"
#include "game/loading/LoadingController.h"
#include "scenes/TovelingDataUtils.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIChooseProgressController.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

// What the player sees while he waits, and what he is asked.

namespace {

constexpr double tipSeconds = 5;
constexpr double noticeSeconds = 60;
constexpr double unexplainedSeconds = 1;  // Shorter waits need no words.

}  // namespace

// ---- The bar and its tip ----

void LoadingController::Frame() {
    if (!explanation_.empty() && Clock::RealTime() - explainedSince_ > unexplainedSeconds) ShowExplanation();
    if (!isTipFixed_ && Clock::RealTime() - tipSince_ > tipSeconds) {
        tipSince_ = Clock::RealTime();
        ShowTip(RandomTip());
    }
    if (displayProgress_ >= toProgress_) return;

    const float missing = toProgress_ - displayProgress_;
    const float smallest = toProgress_ > resDownloadOver ? 1.0f : missing >= 0.5f ? 0.1f : 0.02f;
    displayProgress_ = std::min(100.0f, displayProgress_ + std::max(smallest, 0.1f * missing));
    UIManager::Instance().SetLoadingPercent(displayProgress_);
    if (displayProgress_ >= 100) EventDispatcher::Instance().DispatchEvent(SpeedUpLoadingAnimation(400));
}

// From now on the bar may stand still, and this is why.
void LoadingController::Explain(const std::string& textKey) {
    explanation_ = textKey;
    explainedSince_ = Clock::RealTime();
}

void LoadingController::ShowExplanation() {
    Insist(LocalizationManager::Instance().GetLocalizedString(std::exchange(explanation_, {})));
}

// Says what the player must read, in the place of the tips.
void LoadingController::Insist(const std::string& words) {
    ShowTip(words);
    isTipFixed_ = true;
    LeaveCurtain();
}

// A curtain is for short ways: whoever has to wait, or to decide, sees the loading screen.
void LoadingController::LeaveCurtain() {
    UITransitionController* curtain = UITransitionController::CurInstance();
    if (!curtain) return;
    UIManager::Instance().SetLoadingPercent(displayProgress_);
    UIManager::Instance().ShowLoading();
    curtain->TryClose({});
}

void LoadingController::EndExplanation() {
    explanation_.clear();
    if (std::exchange(isTipFixed_, false)) ShowTip(RandomTip());
}

void LoadingController::ClearScreen() {
    if (SceneObject* black = UIRoot::Instance().mUILoading->Find("BlackForCG")) black->SetActive(false);
    UIManager::Instance().SetLoadingPercent(0);
    ShowTip(RandomTip());
}

std::string LoadingController::RandomTip() {
    LocaleConfigManager::Instance().LoadBakLocale();
    return GameTextUtils::GetRandomTip();
}

void LoadingController::ShowTip(const std::string& tip) {
    if (auto* text = UIRoot::Instance().mUILoading->GetAt<LocalizeRichText>("Slider/loadingtips"))
        text->SetText(tip, true);
}

// No window can open yet, but a full disk must not go unsaid.
void LoadingController::OnConfirmWindow(const ConfirmWindowEvent& event) {
    tipSince_ = Clock::RealTime() + noticeSeconds;
    ShowTip(event.UiData.DescString);
}

void LoadingController::OnBackButton() {
    if (UIChooseProgressController::IsOpenWindow() || NoticeController::IsLockSystemBack()) return;
    if (mNextSceneType_ == SceneType::Login || clickedBackButton_) return;
    clickedBackButton_ = true;
    TovelingDataUtils::Instance().OpenQuitGame(Bound(this, [this] { clickedBackButton_ = false; }));
}

// ---- What only the player can decide ----

// A player who comes back from the store without the update reads this again. When it can't be shown, an old
// program is better than none.
void LoadingController::TipForcedUpdate() {
    isStopped_ = true;
    NoticeUIData notice;
    notice.DescString = LocalizationManager::Instance().GetLocalizedString("&key.UI_update_app_desc_text");
    notice.HasCloseButton = false;
    notice.IsLockSystemBack = true;
    notice.OKCallback = Bound(this, [this] {
        Global::OpenAppStoreFromUpdate();
        TipForcedUpdate();
    });
    notice.CancelCallback = Bound(this, [this] {
        isStopped_ = false;
        GoOn(LoadResources());
    });
    CommonUtils::OpenCommonConfirmWindow(notice);
}

void LoadingController::TipNetworkError() {
    if (std::exchange(isStopped_, true)) return;
    StopRoutines();
    EndExplanation();
    LeaveCurtain();
    DownloadManager::Instance().AbortAllDownloadTask();
    // The server may have other files by now than it had in its list.
    VersionManager::Instance().ForgetRemoteVersionTime();

    const auto& texts = LocalizationManager::Instance();
    NoticeUIData notice;
    notice.TitleText = "&key.UI_panel_small_title_notice_text";
    notice.DescString = texts.GetLocalizedString(WhatIsWrong());
    notice.OKButtonText = texts.GetLocalizedString("&key.UI_button_retry_text");
    notice.CancelButtonText = texts.GetLocalizedString("&key.UI_button_ok");
    notice.HasCancelButton = true;
    notice.HasCloseButton = false;
    notice.IsLockSystemBack = true;
    notice.OKCallback = Bound(this, &LoadingController::OnChooseRetry);
    notice.CancelCallback = Bound(this, &LoadingController::OnChooseCancel);
    CommonUtils::OpenCommonConfirmWindow(notice);
}

const char* LoadingController::WhatIsWrong() const {
    if (isDiskFull_ || !FilePathTools::HasRoomFor(0)) return "&key.UI_storage_full_notice_text";
    return VersionManager::HasResServer() ? "&key.UI_download_resources_error" : "&key.UI_loading_error_text";
}

void LoadingController::OnChooseRetry() {
    VersionManager::Instance().EndOfflineMode();
    // The loading screen is there already, and a second curtain would never uncover it.
    if (const auto trip = parms_.Get<std::shared_ptr<EnterWorldParm>>(1, nullptr))
        trip->UseMiddleTransition = false;
    SceneFsm::Instance().ChangeScene(SceneType::Loading, parms_);
}

// From the title on the player plays with what he has.
void LoadingController::OnChooseCancel() {
    VersionManager::Instance().StartOfflineMode(true);
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Login});
}

void LoadingController::OnDownloadFile(const DownloadFileEvent& event) {
    isDiskFull_ |= event.stage == DownloadFileEvent::DiskFull;
}
