/*
 * Keeps listeners by key and a queue of events, both under one lock. DispatchEvent only puts an
 * event in the queue, and refuses it when its key has no entry. Frame takes events out one by one
 * and calls a copy of the key's listeners with the lock released, so a listener may add, remove or
 * dispatch without a deadlock.
 */
#include "core/events/EventDispatcher.h"

#include <algorithm>

#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(EventDispatcher);

}  // namespace

void EventDispatcher::AddEventListener(const std::string& key, Listener listener, bool force_clear) {
    if (force_clear) {
        DebugUtil::Log("Force Clear Event {0}", key);
        ClearEvent(key);
    }
    // Taken only after ClearEvent, which locks the same mutex; std::mutex can't be locked twice by
    // one thread.
    const std::lock_guard lock(eventLock_);
    if (listener) dicEvent_[key].push_back(std::move(listener));
}

void EventDispatcher::AddEvent(const std::string& key, Listener listener, bool force_clear) {
    AddEventListener(key, std::move(listener), force_clear);
}

void EventDispatcher::RemoveEventListener(const std::string& key, const Listener& listener) {
    const std::lock_guard lock(eventLock_);
    const auto entry = dicEvent_.find(key);
    if (entry == dicEvent_.end()) return;
    auto& listeners = entry->second;
    const auto last = std::find(listeners.rbegin(), listeners.rend(), listener);
    // A reverse iterator's base() lies one past its element, hence the next(). Removing A from A,
    // B, A finds index 2, where base() alone would give 3.
    if (last != listeners.rend()) listeners.erase(std::next(last).base());
    // If an empty list stayed, other threads would go on queuing events for this key.
    if (listeners.empty()) dicEvent_.erase(entry);
}

void EventDispatcher::RemoveEvent(const std::string& key, const Listener& listener) {
    RemoveEventListener(key, listener);
}

void EventDispatcher::ClearEvent(const std::string& key) {
    const std::lock_guard lock(eventLock_);
    dicEvent_.erase(key);
}

bool EventDispatcher::DispatchEvent(std::shared_ptr<BaseEvent> event) {
    const std::lock_guard lock(eventLock_);
    const auto entry = dicEvent_.find(event->type);
    if (entry == dicEvent_.end()) return false;
    // Only the main thread can tell who is gone; others queue for them in vain.
    if (std::this_thread::get_id() == mainThread_ && std::ranges::all_of(entry->second, &Listener::IsGone))
        return false;
    queueEvent_.push(std::move(event));
    return true;
}

bool EventDispatcher::DispatchEvent(const std::string& key, std::shared_ptr<EventData> data) {
    // Replaces the type that EventData was made with, since listeners are looked up by it.
    data->type = key;
    return DispatchEvent(std::static_pointer_cast<BaseEvent>(std::move(data)));
}

bool EventDispatcher::DispatchEvent(const std::string& key) {
    return DispatchEvent(key, std::make_shared<EventData>());
}

std::vector<EventDispatcher::Listener> EventDispatcher::ListenersOf(const std::string& key) {
    const std::lock_guard lock(eventLock_);
    const auto entry = dicEvent_.find(key);
    if (entry == dicEvent_.end()) return {};
    std::erase_if(entry->second, [](const Listener& listener) { return listener.IsGone(); });
    // A copy, so a listener removed during the delivery of an event can still get that event.
    return entry->second;
}

void EventDispatcher::Frame() {
    while (true) {
        std::shared_ptr<BaseEvent> event;
        {
            const std::lock_guard lock(eventLock_);
            if (queueEvent_.empty()) return;
            event = std::move(queueEvent_.front());
            queueEvent_.pop();
        }
        for (const Listener& listener : ListenersOf(event->type)) {
            try {
                listener(*event);
            } catch (...) {
                LogCaught("a listener of an event");
            }
        }
    }
}
