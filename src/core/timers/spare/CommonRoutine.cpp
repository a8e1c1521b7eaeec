/*
 * Moves an object from its starting point by the share of the time gone: 0.5 s frames over 2 s
 * give 0.25, 0.5, 0.75, 1.
 */
#include "core/timers/spare/CommonRoutine.h"

#include <algorithm>

#include "engine/time/Clock.h"

Routine CommonRoutine::MoveToForSec(Ref<SceneObject> object, Vec3 target, float seconds) {
    const Vec3 start = object->Position();
    for (float done = 0; done < 1;) {
        done = seconds > 0 ? std::min(1.0f, done + Clock::FrameTime() / seconds) : 1;
        object->SetPosition(Mix(start, target, done));
        co_await NextFrame();
    }
}
