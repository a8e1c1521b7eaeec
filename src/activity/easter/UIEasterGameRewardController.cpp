/*
 * Shows the eggs of the last level and the count they belong to. They are already in the event's
 * count when the window opens, so the old count is worked out by subtraction, and the true one is
 * set when the window has appeared. A tap closes the window only after that.
 */
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "deco/guide/GuideSubSystem.h"
#include "levelwindows/LevelWindow.h"
#include "util/CommonUtils.h"

namespace {

// The eggs that a level has brought: the player's already, and counted when he sees them arrive.
class UIEasterGameRewardController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("", Bound(this, &UIEasterGameRewardController::OnCloseClick), nullptr, false);
    }

    void OnOpenWindow(const Args& objs) override {
        eggs_ = objs.Get(0, 0);
        PlaySound(SfxNameConst::easter_egg_get);
        SetText("Root/RewardGroup/PropsReward/Root/BG/PropsCount", "×" + std::to_string(eggs_));
        const auto* event = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
        const bool isLast = event && !event->HasMoreEggToday();
        CommonUtils::SetVisible(GetItem("Root/HintGroup/UIEgg"), !isLast);
        CommonUtils::SetVisible(GetItem("Root/HintGroup/BubbleGroup"), isLast);
        // With 12 eggs of which 3 are new, this shows 9, and OnAppearAnimFinished makes it 12.
        if (event) ShowCount(event->Eggs() - eggs_);
    }
    void ShowCount(int eggs) { SetText("EggButton/Root/CountText", std::to_string(eggs)); }

    void OnAppearAnimFinished() override {
        constexpr int lesson = 49904101;  // What the eggs are for.
        if (const auto* event = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>())
            ShowCount(event->Eggs());
        CommonUtils::SetVisible(GetItem("Root/ReturnButton"), true);
        const bool hasLesson = GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson});
        // Taps count from here on, or a little later when a lesson has started, so that a hasty
        // tap doesn't close the window under the lesson.
        Start(CommonUtils::DelayWork(hasLesson ? 1 : 0, Bound(this, [this] { canClick_ = true; })));
    }

    void OnCloseClick() override {
        if (canClick_) Leave();
    }

    int eggs_ = 0;
    bool canClick_ = false;
};
REGISTER_WINDOW(UIEasterGameRewardController);

}  // namespace
