/*
 * Empties the dispatcher's event store while holding its lock.
 */
#include "core/events/EventDispatcher.h"

void EventDispatcher::clearEvent() {
    const std::lock_guard lock(eventLock_);
    dicEvent_.clear();
}
