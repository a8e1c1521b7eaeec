#include "levelwindows/victory/WinRewardWindow.h"

#include "activity/ActivitySubSystem.h"
#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "engine/time/Animator.h"
#include "levelwindows/victory/AfterWin.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

static constexpr const char* placement = ConstDefine::NormalDoubleLevelRewards;

void WinRewardWindow::PrivateAwake() {
    BindEvent("", Bound(this, &WinRewardWindow::OnCloseClick), nullptr, false);
    BindEvent("Root/ButtonPlay", Bound(this, &WinRewardWindow::OnPlayNext));
    AdRewardedVideoPlacementMonitor::Bind(
        BindEvent("Root/ButtonDouble", Bound(this, &WinRewardWindow::OnDouble)), placement);
}

void WinRewardWindow::OnOpenWindow(const Args&) {
    CommonUtils::SetVisible(GetItem(LeaveHint()), false);
    if (AfterWin::LeadsHome())
        SetText("Root/ButtonPlay/Text",
                LocalizationManager::Instance().GetLocalizedString("&key.UI_game_home_text"));
    offersVideo_ =
        !ActivitySubSystem::Instance().HasGameRewardExtra() && AdSubSystem::Instance().CanPlayRV(placement);
    if (offersVideo_) PlaceButtons("Two buttons");
}

// ---- The end of the show ----

void WinRewardWindow::Finish() {
    if (ActivitySubSystem::Instance().GameRewardExtra(Bound(this, &WinRewardWindow::Enable))) return;
    if (!offersVideo_ || !AdSubSystem::Instance().CanPlayRV(placement)) return Enable();
    SetText("Root/ButtonDouble/Text", "+" + std::to_string(coins_));
    CommonUtils::SetVisible(GetItem("Root/ButtonDouble"), true);
    Start(EnableLater());
}

// The offer is seen before a tap can leave it behind.
Routine WinRewardWindow::EnableLater() {
    co_await Seconds(0.6f);
    Enable();
}

void WinRewardWindow::Enable() {
    canLeave_ = true;
    CommonUtils::SetVisible(GetItem(LeaveHint()), !AfterWin::LeadsHome());
}

// ---- Twice the coins ----

// The button for the next level stands in the middle where it is alone. Where a video will come it makes room
// from the start: later it would go from under a finger that is on its way.
void WinRewardWindow::PlaceButtons(const char* state) {
    if (auto* buttons = TryGetItem<Animator>("Root")) buttons->Play(state);
}

void WinRewardWindow::OnDouble() {
    if (std::exchange(isVideoAsked_, true)) return;
    const auto answer = [this](bool isWatched) {
        if (!IsWindowOpened()) return;
        CommonUtils::SetVisible(GetItem("Root/ButtonDouble"), false);
        PlaceButtons("One button");
        if (isWatched) ShowDoubled(coins_);
    };
    AdSubSystem::Instance().PlayRV(placement, Bound(this, answer),
                                   [coins = coins_] { AfterWin::GiveCoinsAgain(coins); });
}

// ---- Ways on ----

void WinRewardWindow::OnPlayNext() {
    if (AfterWin::LeadsHome()) return GoHome();
    Leave(AfterWin::PlayNext);
}

void WinRewardWindow::OnCloseClick() {
    if (!canLeave_) return;
    PlayClick();
    GoHome();
}

void WinRewardWindow::GoHome() {
    Leave([coins = coins_] { AfterWin::GoHome(coins); });
}
