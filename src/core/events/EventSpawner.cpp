/*
 * Collects notices under a lock and raises them from Frame in the order they came.
 */
#include "core/events/EventSpawner.h"

#include <utility>

#include "core/events/Subject.h"

namespace {

REGISTER_COMPONENT(EventSpawner);

}  // namespace

void EventSpawner::TriggerInMainThread(std::shared_ptr<ISubject> subject) {
    const std::lock_guard lock(eventLock_);
    eventQueue_.push_back(std::move(subject));
}

void EventSpawner::Frame() {
    std::vector<std::shared_ptr<ISubject>> now;
    {
        const std::lock_guard lock(eventLock_);
        // Swapping lets the notices be raised unlocked; one queued meanwhile waits for the next
        // frame.
        now.swap(eventQueue_);
    }
    for (const auto& subject : now) subject->Trigger();
}
