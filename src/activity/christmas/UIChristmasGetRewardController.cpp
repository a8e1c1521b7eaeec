/*
 * Shows the bar of the place just played as it moves on by the won level, then lets the player
 * leave. OnOpenWindow reads the counts once and draws the bar as it was before the win; ShowWin
 * fills it after the window has appeared, and shows the buttons last. The win must be counted
 * before the window opens, since won_ is taken to include it.
 */
#include "activity/ActivitySubSystem.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "activity/christmas/ChristmasItemScrollView.h"
#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/victory/AfterWin.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

constexpr const char* back = "Root/ButtonGroup/ButtonBack";
constexpr const char* goOn = "Root/ButtonGroup/ButtonContinue";

// A won level at Christmas: how far the place has come. From here the player plays on there, or goes back to
// the cabin.
class UIChristmasGetRewardController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent(back, Bound(this, &UIChristmasGetRewardController::OnCloseClick));
        BindEvent(goOn, Bound(this, [this] { Leave(AfterWin::PlayNextOfEvent); }));
    }

    void OnOpenWindow(const Args&) override {
        event_ = ActivitySubSystem::Instance().GetActivity<ActivityChristmas2021>();
        if (!event_) return;
        const int place = event_->CurPlayNode();
        levels_ = event_->Places().LevelsOf(place);
        won_ = event_->Places().WonLevels(place);
        UIUtils::ShowPicture(GetItem<Image>("Root/MiddleGroup/Icon"),
                             PlaceIn(event_->GetActivityRoomID(), place));
        SetText("Root/CoinChristmasButton/Root/CountText",
                std::to_string(UserData::Instance().GetRes(ResourceId::ChristmastBell)));
        CommonUtils::SetVisible(GetItem("Root/TextSchedule"), event_->Places().IsWon(place));
        // One level behind, which is where ShowWin starts: with won_ = 2 the bar runs from 1 to 2.
        ShowBar(float(won_ - 1));
    }

    void ShowBar(float won) const {
        ChristmasItemScrollView::ShowBar(*GetItem("Root/MiddleGroup"), levels_, won);
    }

    void OnAppearAnimFinished() override { Start(ShowWin()); }
    Routine ShowWin() {
        constexpr float seconds = 1;
        const auto show = [this](float passed) { ShowBar(float(won_ - 1) + passed / seconds); };
        // A place with one level has no bar, so its buttons come without the wait. The closing
        // show(seconds) puts the bar at exactly won_.
        if (levels_ > 1) co_await CommonUtils::ProgressWork(seconds, show, [=] { show(seconds); });
        CommonUtils::SetVisible(GetItem(back), true);
        CommonUtils::SetVisible(GetItem(goOn), event_ && event_->CanPlayOn());
    }

    // The back key waits until everything has been shown, as the button does.
    void OnCloseClick() override {
        if (!GetItem(back)->IsActive()) return;
        // The coins are read now and captured by value, so the lambda doesn't depend on what
        // LevelDataModel holds when it runs.
        Leave([coins = LevelDataModel::Instance().Winnings().Coins()] { AfterWin::GoHome(coins); });
    }

    Ref<ActivityChristmas2021> event_;
    int levels_ = 0, won_ = 0;
};
REGISTER_WINDOW(UIChristmasGetRewardController);

}  // namespace
