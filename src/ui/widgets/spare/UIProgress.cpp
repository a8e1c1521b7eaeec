/*
 * Keeps a value between 0 and a maximum and draws it as a filled image, a slider and a text,
 * whichever of them exist. Each change of the value goes through Show, which clamps it first. A
 * run calls Show once a frame, and coAnim_ holds the one run there can be.
 */
#include "ui/widgets/spare/UIProgress.h"

#include <fmt/core.h>

#include <algorithm>

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/RoutineManager.h"
#include "util/DebugUtil.h"

UIProgress::UIProgress(SceneObject* go, std::string_view imgOrSliderKey, std::string_view txtKey)
    : UISceneObjectWrapper(go),
      imgFill_(TryGetItem<Image>(imgOrSliderKey)),
      slider_(TryGetItem<Slider>(imgOrSliderKey)),
      textFill_(GetItem(txtKey)) {
    if (!imgFill_ && !slider_)
        DebugUtil::LogError("{0}, the key : {1}, is not an image nor a slider!", "UIProgress",
                            imgOrSliderKey);
}

void UIProgress::SetData(int current, int max, const std::string& textFormat) {
    textFormat_ =
        textFormat.empty() ? LocalizationManager::Instance().GetLocalizedString("UI_progress") : textFormat;
    // This draws the old value against the new maximum for a moment; the next line puts the new
    // value in.
    SetMax(max);
    Show(current);
}

void UIProgress::SetMax(int max) {
    if (max < 1) DebugUtil::LogError("{0}.Init, max value is less than zero, reset it to 1", "UIProgress");
    // At least 1, so that GetProgress never divides by zero.
    max_ = std::max(max, 1);
    Show(current_);
}

void UIProgress::Show(double current) {
    current_ = std::clamp<double>(current, 0, max_);
    if (imgFill_) imgFill_->filled = float(GetProgress());
    if (slider_) slider_->Set(float(GetProgress()));
    // The text drops the fraction while the bar keeps it: 3.7 of 10 reads 3 but fills 0.37.
    if (textFill_)
        textFill_->GetOrAdd<LocalizeRichText>().SetText(
            fmt::format(fmt::runtime(textFormat_), int(current_), max_), true);
}

void UIProgress::AnimateTo(int value, float duration, Callback<> onFinish) {
    coAnim_.Stop();
    if (duration <= 0) {
        // Without a duration, the callback comes before this call returns.
        Show(value);
        return onFinish();
    }
    coAnim_ = RoutineManager::Instance().StartRoutine(Run(value, duration, std::move(onFinish)));
}

void UIProgress::Animate(int deltaValue, float duration, Callback<> onFinish) {
    // Counts from the value shown now, not from the goal of a run: at 4.6 on the way to 8, a delta
    // of 2 leads to 6.
    AnimateTo(int(current_) + deltaValue, duration, std::move(onFinish));
}

Routine UIProgress::Run(double value, float duration, Callback<> onFinish) {
    const double begin = current_;
    for (float time = 0; time < duration; time += Clock::FrameTime()) {
        Show(begin + (value - begin) * time / duration);
        co_await NextFrame();
    }
    // The loop ends before time reaches the duration, so the exact value is set here.
    Show(value);
    onFinish();
}

void UIProgress::ForceSetText(const std::string& text) {
    // A run would write its figures over the text in its next step.
    Destroy();
    if (textFill_) textFill_->GetOrAdd<LocalizeRichText>().SetText(text, true);
}

SceneObject* UIProgress::GetTransform() const {
    return imgFill_ ? &imgFill_->Owner() : slider_ ? &slider_->Owner() : nullptr;
}
