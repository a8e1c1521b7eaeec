/*
 * Plays the growth of the day's pumpkins after a won level. Opening takes one snapshot of the
 * harvest and shows the state before that win; once the window has appeared, Grow runs the bar on
 * by that win and closes it. The pumpkin has already been paid by then, so the count is held back
 * by one until the bar arrives. Beside this, KeepTime refreshes the time to the next day.
 */
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/events/RewardOverlay.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "core/audio/AudioManager.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "storage/resources/UserData.h"
#include "util/CommonUtils.h"

namespace {

// How the wins of a day grow into pumpkins, beside the reward of a won level. The last of them is the
// player's already.
class UIThanksGivingRewardSliderController : public RewardOverlay {
    void PrivateAwake() override {}

    void OnOpenWindow(const Args& objs) override {
        RewardOverlay::OnOpenWindow(objs);
        event_ = ActivitySubSystem::Instance().GetActivity<ActivityThanksGiving2021>();
        if (!event_) return;
        harvest_ = event_->GetHarvest();
        ShowGoals();
        // With 6 wins, the last of them new, the bar starts at 5 and Grow takes it to 6.
        ShowWins(harvest_.wins - (harvest_.hasGrown ? 1 : 0));
        ShowPumpkins(isRipe() ? 1 : 0);
        Start(KeepTime());
    }
    void OnAppearAnimFinished() override { Start(Grow()); }

    // At 3 wins for a pumpkin, a new sixth win is ripe and a new fifth is not. Without a new win,
    // 6 would only be an old pumpkin.
    bool isRipe() const { return harvest_.hasGrown && harvest_.wins % harvest_.winsPerPumpkin == 0; }

    // A pumpkin at each place of the bar where there is one to win.
    void ShowGoals() {
        SceneObject* pattern = GetItem("Root/Slider/CoinGroup/RewardGroup");
        if (!pattern) return;
        for (int goal = 1; goal <= harvest_.pumpkins; ++goal) {
            SceneObject& pumpkin = pattern->Clone(pattern->Parent());
            // The second of 5 pumpkins stands at 0.4 of the bar, just where Share puts 6 of 15
            // wins.
            const float place = float(goal) / float(harvest_.pumpkins);
            pumpkin.Get<UIRect>()->SetAnchors({place, 0.5f}, {place, 0.5f});
            pumpkin.SetActive(true);
        }
    }
    // Both factors are divisors and must not be 0.
    float Share(int wins) const { return float(wins) / float(harvest_.winsPerPumpkin * harvest_.pumpkins); }
    void ShowWins(int wins) {
        if (auto* bar = GetItem<Slider>("Root/Slider")) bar->Set(Share(wins));
    }
    void ShowPumpkins(int stillToCome) {
        SetText("Root/CoinThanksGivingButton/Root/CountText",
                std::to_string(UserData::Instance().GetRes(event_->event.currency) - stillToCome));
    }
    Routine KeepTime() {
        for (;;) {
            // The time is asked for anew, while harvest_ stays as it was, so the animation keeps
            // its numbers.
            SetText("Root/Slider/ResetGroup/TextTime", event_->GetHarvest().timeToNext);
            co_await RealSeconds(1);
        }
    }

    Routine Grow() {
        constexpr float seconds = 0.7f;
        auto* bar = GetItem<Slider>("Root/Slider");
        // Without the event, the bar or a counted win there is nothing to play, but the window
        // still closes below, so the game can go on.
        if (event_ && bar && harvest_.hasGrown) {
            co_await CommonUtils::DoProgressJump(bar, Share(harvest_.wins - 1), Share(harvest_.wins),
                                                 seconds);
            if (isRipe()) PlaySound("thanksgiving_sfx_pumpkin");
            // The purse is now shown in full, with the pumpkin that was held back.
            ShowPumpkins(0);
        }
        CloseHandler();
    }

    Ref<ActivityThanksGiving2021> event_;
    ActivityThanksGiving2021::Harvest harvest_;
};
REGISTER_WINDOW(UIThanksGivingRewardSliderController);

}  // namespace
