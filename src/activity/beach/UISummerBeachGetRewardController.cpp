/*
 * Shows what a won beach level has brought and leads on from there. OnOpenWindow copies LastWin
 * and lists the rewards, then ShowAll fills the bar once the window has appeared. UpdateBtnState
 * decides what follows: a plain win can be left with a tap, a tile brings the buttons with the
 * offer of more diamonds, and the last tile opens the window for the whole set. These ways end in
 * Close, which starts the next level or goes home.
 */
#include <fmt/format.h>

#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/beach/UISummerBeachGetBigRewardController.h"
#include "activity/formats/ActivityTable.h"
#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/victory/AfterWin.h"
#include "storage/resources/Reward.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr const char* video = ConstDefine::SummerBeachClaimMore;

// A won level at the beach. All that is seen here is the player's already. From here he goes on to the next
// of the three, or home when there is none.
class UISummerBeachGetRewardController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("",
                  Bound(this,
                        [this] {
                            // A tap anywhere counts only after a win without a prize has been
                            // fully shown. With a prize canLeave_ stays false, so a stray tap
                            // can't skip it.
                            if (canLeave_) Close();
                        }),
                  nullptr, false);
        BindEvent("Root/ButtonGroup/ButtonClaim", Bound(this, &UISummerBeachGetRewardController::Close));
        BindEvent("Root/ButtonGroup/ButtonClaimMore",
                  Bound(this, &UISummerBeachGetRewardController::ClaimMore));
        AdRewardedVideoPlacementMonitor::Bind(GetItem("Root/ButtonGroup/ButtonClaimMore"), video);
    }

    void OnOpenWindow(const Args&) override {
        event_ = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
        if (!event_) return;
        // A copy, since the coin rewards are changed below for showing only.
        win_ = event_->LastWin();
        coins_ = LevelDataModel::Instance().Winnings().Coins();
        for (ResData& reward : win_.rewards) {
            if (ResourceId(reward.id) != ResourceId::Coin) continue;
            // Coins are shown as a total with those of the level itself: 50 from the level and 20
            // from the event appear as 70. The same total goes to AfterWin::GoHome in Close.
            reward = RewardOf(reward.id, coins_ += reward.num.Num());
        }
        ShowRewards();
        // The bar starts where it stood before this win. For the second of three that is 1/3, and
        // ShowAll takes it to 2/3.
        ShowProgress(float(win_.inRow - 1));
    }

    void ShowRewards() {
        SceneObject* pattern = GetItem("Root/PropsRewardGroup/PropsReward");
        for (ResData& reward : win_.rewards) {
            SceneObject& cell = pattern->Clone(pattern->Parent());
            cell.SetActive(true);
            UIUtils::ShowPicture(GetItem<Image>("PropsIcon", &cell), reward);
            SetText("PropsCount", reward.NumString("×"), &cell);
        }
    }
    void ShowProgress(float wins) {
        if (auto* fill = GetItem<Image>("Root/MiddleGroup/Slider/Fill Area/Fill"))
            fill->filled = wins / SummerBeachConfig::LevelsPerGroup;
    }

    void OnAppearAnimFinished() override { Start(ShowAll()); }
    Routine ShowAll() {
        constexpr float seconds = 1;
        const auto show = [this](float passed) { ShowProgress(float(win_.inRow - 1) + passed / seconds); };
        // The closing step shows the full second, so the bar ends on the whole number of wins and
        // not on the last frame's fraction.
        co_await CommonUtils::ProgressWork(seconds, show, [=] { show(seconds); });
        UpdateBtnState();
    }

    void UpdateBtnState() {
        if (!win_.prize) {
            canLeave_ = true;
            return CommonUtils::SetVisible(GetItem("Root/ReturnButton"), true);
        }
        UIUtils::ShowPicture(GetItem<Image>("Root/MiddleGroup/Icon2"), *win_.prize);
        if (auto* middle = GetItem<Animator>("Root/MiddleGroup")) middle->Play("Convert");
        CommonUtils::SetVisible(GetItem("Root/TextSchedule"), true);
        SetText("Root/TextSchedule",
                fmt::format(
                    "{} {}",
                    LocalizationManager::Instance().GetLocalizedString("&key.UI_summerholiday_level_tile"),
                    InventorySubSystem::Instance().GetTileProgressText(event_->TileID())));
        // The buttons are left out for the last tile; the window of the whole set calls Close when
        // it is done.
        if (win_.isLast) return void(Start(ShowWholeSet()));
        ShowButtons();
    }

    Routine ShowWholeSet() {
        co_await Seconds(0.5f);
        UISummerBeachGetBigRewardController::Show(event_->TileID(),
                                                  Bound(this, &UISummerBeachGetRewardController::Close));
    }

    void ShowButtons() override {
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup"), true);
        // Asked anew at each call, so the offer goes away when no video is ready or one has been
        // watched.
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup/ButtonClaimMore"),
                                !hasWatched_ && AdSubSystem::Instance().CanPlayRV(video));
        SetText("Root/ButtonGroup/ButtonClaimMore/UIReward/Text",
                fmt::format("×{}", event_->ClaimMoreDiamond()));
    }

    void ClaimMore() {
        if (std::exchange(isWaiting_, true)) return;
        const auto answer = [this](bool isWatched) {
            isWaiting_ = false;
            hasWatched_ |= isWatched;
            // After a video that wasn't watched to its end, the player gets his choice back.
            if (!isWatched) return ShowButtons();
            UIGetRewardController::ShowGiven({RewardOf(ResourceId::Diamond, event_->ClaimMoreDiamond())},
                                             Bound(this, &UISummerBeachGetRewardController::Close));
        };
        // The event gives the diamonds by itself; the window above only shows the same number.
        AdSubSystem::Instance().PlayRV(video, Bound(this, answer), [event = event_] { event->ClaimMore(); });
    }

    // The back key waits until everything has been shown, as a tap does.
    void OnCloseClick() override {
        // After the last tile neither part holds, so the key does nothing and the way on is
        // through the window of the whole set.
        if (canLeave_ || (win_.prize && !win_.isLast && !isWaiting_)) Close();
    }

    void Close() {
        // Must come before the window leaves, as the last group ends the event here.
        if (event_) event_->TryFinish();
        if (!event_ || !event_->Change2ActivityLevel())
            return Leave([coins = coins_] { AfterWin::GoHome(coins); });
        Leave(AfterWin::PlayNextOfEvent);
    }

    Ref<ActivitySummerBeach> event_;
    ActivitySummerBeach::Win win_;
    int coins_ = 0;
    bool canLeave_ = false, isWaiting_ = false, hasWatched_ = false;
};
REGISTER_WINDOW(UISummerBeachGetRewardController);

}  // namespace
