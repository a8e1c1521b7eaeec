/*
 * Coroutines that wait and then call back. They take their arguments by value, since they go on
 * after the call that made them has returned.
 */
#include <algorithm>

#include "engine/time/Clock.h"
#include "engine/ui/Slider.h"
#include "util/CommonUtils.h"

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
    // The first call gets 0 and none gets the full time, so the final state is up to finish_cb.
    for (float passed = 0; passed < time; passed += Clock::FrameTime()) {
        if (time_cb) time_cb(passed);
        co_await NextFrame();
    }
    if (finish_cb) finish_cb();
}

// Thirty times a second, with equal waits between them.
Routine CommonUtils::DoProgressJump(Ref<Slider> slider, float from, float to, float time,
                                    std::function<void()> callBack) {
    // Half a second gives 15 steps; less than a thirtieth gives 0, which sets the end value and
    // calls back at once.
    const int count = std::max(int(time * 30), 0);
    for (int step = 0; step <= count; ++step) {
        // The last step takes the end value itself, which avoids rounding errors and, with a count
        // of 0, a division by zero.
        if (slider) slider->Set(step == count ? to : from + (to - from) / float(count) * float(step));
        if (step == count && callBack) callBack();
        if (count > 0) co_await Seconds(time / float(count));
    }
}
