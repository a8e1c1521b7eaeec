/*
 * Shows a number in a label through a format, either at once or counted there frame by frame in a
 * routine that calls back when it is done.
 */
#include "ui/widgets/UINumberText.h"

#include <fmt/core.h>

#include "config/localization/LocalizeRichText.h"
#include "engine/time/Clock.h"
#include "framework/RoutineManager.h"

UINumberText::UINumberText(SceneObject* go, std::string_view txt, std::string textFormat)
    : UISceneObjectWrapper(go),
      textFill_(GetItem<LocalizeRichText>(txt)),
      textFormat_(std::move(textFormat)) {}

void UINumberText::SetCurrent(int current) {
    current_ = current;
    if (textFill_) textFill_->SetText(fmt::format(fmt::runtime(textFormat_), current), true);
}

void UINumberText::AnimateTo(int value, float duration, Callback<> onFinish) {
    coAnim_.Stop();
    if (value != current_ && duration > 0) {
        coAnim_ = RoutineManager::Instance().StartRoutine(Run(value, duration, std::move(onFinish)));
        return;
    }
    SetCurrent(value);
    onFinish();
}

Routine UINumberText::Run(int value, float duration, Callback<> onFinish) {
    const int begin = current_;
    for (float time = 0; time < duration; time += float(Clock::FrameTime())) {
        // The cast drops the fraction: from 10 to 20 over 2 seconds, 0.5 seconds in shows 10 +
        // int(2.5) = 12. The exact value comes from SetCurrent after the loop.
        SetCurrent(begin + int(double(value - begin) * time / duration));
        co_await NextFrame();
    }
    SetCurrent(value);
    onFinish();
}
