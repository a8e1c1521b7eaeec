/*
 * Starts the delayed task as a routine on RoutineManager; the returned handle can stop it.
 */
#include "core/timers/TimeScheduler.h"

#include "framework/RoutineManager.h"
#include "util/CommonUtils.h"

RoutineHandle TimeScheduler::Schedule(float seconds, Task task) {
    return RoutineManager::Instance().StartRoutine(CommonUtils::DelayWork(seconds, std::move(task)));
}
