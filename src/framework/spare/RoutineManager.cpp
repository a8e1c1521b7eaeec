/*
 * Stops routines, either one by its handle or all on the shared host.
 */
#include "framework/RoutineManager.h"

void RoutineManager::StopRoutine(RoutineHandle& routine) { routine.Stop(); }

void RoutineManager::StopAllRoutines() {
    if (routineHost_) routineHost_->StopRoutines();
}
