#include <algorithm>
#include <fstream>
#include <sstream>

#include "config/localization/LocalizeRichText.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "engine/ui/Slider.h"
#include "util/CommonUtils.h"

namespace {

// Numbers that run up change thirty times a second.
constexpr float jumpsPerSecond = 30;

// Shows `step` from 0 to `count` with equal waits between them, and calls `end` with the last one.
Routine Jump(int count, float time, std::function<void(int step)> show) {
    for (int step = 0; step <= count; ++step) {
        show(step);
        co_await Seconds(time / float(count));
    }
}

}  // namespace

Routine CommonUtils::DelayWork(float delayTime, std::function<void()> action) {
    if (!action) co_return;
    co_await Seconds(delayTime);
    action();
}

Routine CommonUtils::DelayWorkFrame(int delayFrame, std::function<void()> action) {
    if (!action) co_return;
    for (int i = 0; i < delayFrame; ++i) co_await EndOfFrame();
    action();
}

Routine CommonUtils::ProgressWork(float time, std::function<void(float)> time_cb,
                                  std::function<void()> finish_cb) {
    for (float passed = 0; passed < time; passed += Clock::FrameTime()) {
        if (time_cb) time_cb(passed);
        co_await NextFrame();
    }
    if (finish_cb) finish_cb();
}

Routine CommonUtils::PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName,
                                   std::function<void()> onEnd, float alter_time) {
    if (!animator) co_return;
    animator->Play(playAnimName);
    co_await EndOfFrame();
    const float length = animator ? animator->Length() : 0;
    co_await Seconds((alter_time > 0 ? std::min(length, alter_time) : length) - Clock::FrameTime());
    if (animator && !endAnimName.empty()) animator->Play(endAnimName);
    if (onEnd) onEnd();
}

Routine CommonUtils::DoProgressJump(Ref<Slider> slider, float from, float to, float time,
                                    std::function<void()> callBack) {
    const int count = int(time * jumpsPerSecond);
    const auto show = [=](int step) {
        if (slider) slider->Set(step == count ? to : from + (to - from) / float(count) * float(step));
        if (step == count && callBack) callBack();
    };
    if (count < 1)
        show(count);
    else
        co_await Jump(count, time, show);
}

Routine CommonUtils::DoNumberJump(Ref<LocalizeRichText> text, int from, int to, float time,
                                  std::string suffix, std::function<void()> action) {
    const int count = int(time * jumpsPerSecond);
    const auto show = [=](int step) {
        const int number =
            step == count ? to : int(float(from) + float(to - from) / float(count) * float(step));
        if (text) text->SetText(std::to_string(number) + suffix, true);
    };
    if (count < 1)
        show(count);
    else
        co_await Jump(count, time, show);
    if (action) action();
}

Routine CommonUtils::ReadFileTxt(std::string file_path, std::function<void(const std::string*)> cb) {
    co_await NextFrame();
    std::ifstream file(file_path, std::ios::binary);
    std::stringstream text;
    if (file) text << file.rdbuf();
    const std::string content = text.str();
    if (cb) cb(file ? &content : nullptr);
}

void CommonUtils::TransformDelayWork(SceneObject& object, float delayTime, std::function<void()> action) {
    Tween::Scale(object, {1, 1, 1}, delayTime).OnComplete(std::move(action));
}

Tween CommonUtils::DelayedCall(float delay, std::function<void()> callback, bool ignoreTimeScale) {
    return Tween::DelayedCall(delay, std::move(callback)).SetRealTime(ignoreTimeScale);
}
