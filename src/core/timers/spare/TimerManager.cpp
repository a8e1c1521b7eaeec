/*
 * Passes the frame's length to the added callbacks, and registers both managers as components.
 */
#include "core/timers/spare/TimerManager.h"

#include "engine/time/Clock.h"

namespace {

REGISTER_COMPONENT(TimerManager);
REGISTER_COMPONENT(GeneralUpdate);

}  // namespace

void TimerManager::Frame() { timerDelegates_(Clock::FrameTime()); }
