/*
 * Shows the progress of a level rush as a cake with four layers, a bar and a present for each
 * phase. Opening takes the news from InGameLevelSubSystem and draws the state before the latest
 * wins. Once the window has appeared, Grow plays the layers and moves the bar up to the present
 * state, then shows the rewards. The bar is placed by the presents in the layout, not by a fixed
 * scale.
 */
#include "engine/time/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelRushNews.h"
#include "ui/HomeWindow.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr const char* layers[] = {"First", "Second", "Third", "Fourth"};  // Of the cake, one for each phase.

// A level rush, shown as a cake that grows with each win. When it opens, the player has already got what the
// new layers hold; the window lets them come one after another and shows it.
class UIClockOfCakeController : public HomeWindow {
    void PrivateAwake() override {
        if (SceneObject* person = GetItem("Root/Person"))
            CommonUtils::CreateSpineNpcAt(*person, ConstDefine::LadyNpcID, "smile", false);
        BindWayOut("Root/CloseButton");
        BindEvent("Root/HelpButton", Bound(this, &UIClockOfCakeController::Explain));
        playButton_ = BindEvent("Root/PlayButton", Bound(this, &UIClockOfCakeController::Play));
        cake_ = GetItem<Animator>("Root/MiddleGroup");
        progress_ = GetItem<Slider>("Root/Slider");
    }

    void OnOpenWindow(const Args&) override {
        if (auto news = InGameLevelSubSystem::Instance().ShowLevelRush()) {
            news_ = std::move(*news);
            Fill();
        } else {
            CommonUtils::SetVisible(GetItem("Root/Slider"), false);  // The next cake is still to come.
        }
        Explain();
    }

    void OnAppearAnimFinished() override {
        // Equal numbers mean no new wins, and the picture from Fill is already right.
        if (news_.from < news_.to) Start(Grow());
    }

    // ---- The cake as the player left it ----

    void Fill() {
        // PhaseOf counts from 0 and equals the number of finished phases; 4 means the whole cake.
        // With 2, the first two presents are marked as sent and the cake stands at "Second".
        const int shown = news_.rush.PhaseOf(news_.from);
        for (int phase = 0; phase < 4; ++phase) {
            const std::string number = std::to_string(phase + 1);
            SetText("Root/Slider/LeftLevelGroup/Count" + number + "/Text",
                    std::to_string(news_.rush.EndOfPhase(phase)));
            // Phases count from 0 here, but the bonus is asked for by a number from 1.
            const ResData reward = InGameLevelSubSystem::GetLevelRushBonus(news_.rush, phase + 1);
            SceneObject* cell = Cell(phase);
            UIUtils::ShowPicture(GetItem<Image>("Icon", cell), reward);
            SetText("UIBg/Text", reward.NumString(""), cell);
            SetSended(phase, phase < shown);
        }
        if (progress_) progress_->Set(ValueOf(news_.from));
        if (cake_ && shown > 0) cake_->Play(layers[shown - 1], 1);
    }

    SceneObject* Cell(int phase) const {
        return GetItem("Root/Slider/RightBoxGroup/Box" + std::to_string(phase + 1));
    }
    void SetSended(int phase, bool sent) {
        CommonUtils::SetVisible(GetItem("UIBg", Cell(phase)), !sent);
        CommonUtils::SetVisible(GetItem("UIFinish", Cell(phase)), sent);
    }

    // How full the bar is at the end of a phase: up to its present.
    float ValueAfter(int phase) const {
        const SceneObject *bar = GetItem("Root/Slider"), *present = phase < 0 ? nullptr : Cell(phase);
        // The half is added because the present's y is taken from the middle of the bar: at 100 on
        // a bar 400 high it gives 100 / 400 + 0.5 = 0.75, at -200 it gives 0. Phase -1, the time
        // before the first, has no present and gives 0.
        return bar && present ? present->Rectangle()->Anchored().y / bar->Rectangle()->Size().y + 0.5f : 0;
    }

    // Each phase has a stretch of the bar to itself, however many wins it takes.
    float ValueOf(int wins) const {
        const int phase = news_.rush.PhaseOf(wins);
        // A finished cake has no next present to measure towards, so it returns before the
        // division.
        if (phase == 4) return 1;
        const int head = news_.rush.EndOfPhase(phase - 1), tail = news_.rush.EndOfPhase(phase);
        const float start = ValueAfter(phase - 1), end = ValueAfter(phase);
        // If phase 1 runs from 2 to 6 wins and its stretch from 0.25 to 0.5, 3 wins give 0.25 +
        // 0.25 * 1 / 4 = 0.3125. Two phases must not end at the same count, or the divisor would
        // be 0.
        return start + (end - start) * float(wins - head) / float(tail - head);
    }

    // ---- What is new ----

    Routine Grow() {
        // Held across the waits, so that touches don't disturb the growth, and released before the
        // rewards come up.
        TouchMaskHold quiet = TouchMaskHold::Take();
        float value = ValueOf(news_.from);
        const int reached = news_.rush.PhaseOf(news_.to);
        // One round for each phase finished since last time: from phase 0 to 2 it plays "First"
        // and "Second". Each wait of 1.1 seconds outlasts the bar's 1 second, so the present is
        // marked after the bar has reached it.
        for (int phase = news_.rush.PhaseOf(news_.from); phase < reached; ++phase) {
            if (cake_) cake_->Play(layers[phase]);
            MoveBar(value, ValueAfter(phase), 1);
            co_await Seconds(1.1f);
            value = ValueAfter(phase);
            SetSended(phase, true);
        }
        // The rest of the way, into the phase that is still open. Without a finished phase this is
        // the only move.
        MoveBar(value, ValueOf(news_.to), 0.2f);
        co_await Seconds(0.3f);
        quiet.Release();
        if (!news_.rewards.empty()) ShowRewards();
        // Nothing is left to win for this cake, so the way to the next level goes.
        if (reached == 4) CommonUtils::SetVisible(playButton_.Get(), false);
    }

    void MoveBar(float from, float to, float seconds) {
        if (!progress_) return;
        Tween::Number(
            from, to, seconds, [bar = progress_](float value) { bar->Set(value); }, progress_.Get())
            .SetEase(Ease::Linear);
    }

    void ShowRewards() { UIGetRewardController::ShowGiven(news_.rewards, {}); }

    // ---- Buttons ----

    void Explain() {
        if (auto* bubble = GetItem<Animator>("Root/DialogBox")) bubble->Play("Appear");
    }

    // The game is passed on as the step that follows the closing, not started from here.
    void Play() { CloseWindowWithinUIMgr(true, UIMainGroupController::PlayGame); }

    LevelRushNews news_;
    Ref<Animator> cake_;
    Ref<Slider> progress_;
    Ref<SceneObject> playButton_;
};
REGISTER_WINDOW(UIClockOfCakeController);

}  // namespace
