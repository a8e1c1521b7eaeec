#pragma once

#include <functional>
#include <utility>

#include "engine/time/Routine.h"

// Does something once, later, for classes that are no components.
class TimeScheduler {
public:
    using Task = std::function<void()>;

    // Runs the task after so many seconds of game time, across scene changes, unless it is stopped before.
    static RoutineHandle Schedule(float seconds, Task task);
    static RoutineHandle NextFrame(Task task) { return Schedule(0, std::move(task)); }

    // ---- Spare: the game does without these ----

    static void Stop(RoutineHandle& task) { task.Stop(); }
};
