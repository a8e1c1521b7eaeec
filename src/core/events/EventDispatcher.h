#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <queue>
#include <string>
#include <thread>
#include <vector>

#include "core/events/BaseEvent.h"
#include "framework/Manager.h"

// The game's main bus: a feature tells of a change, and whoever listens to its key hears of it in the next
// pass, once a frame, on the main thread. Dispatching never calls anybody itself, and may come from any
// thread.
//
//     EventDispatcher::Instance().AddEventListener("COIN_CHANGED", Bound(this, &CoinBar::OnCoins));
//
// Listeners are added and removed on the main thread. One whose object is gone counts as removed.
class EventDispatcher : public Manager<EventDispatcher> {
public:
    using Listener = Callback<const BaseEvent&>;

    // With force_clear the new listener replaces all earlier ones of the key.
    void AddEventListener(const std::string& key, Listener listener, bool force_clear = false);
    void AddEvent(const std::string& key, Listener listener, bool force_clear = false);
    // Removes a listener once, the occurrence added last.
    void RemoveEventListener(const std::string& key, const Listener& listener);
    void RemoveEvent(const std::string& key, const Listener& listener);
    void ClearEvent(const std::string& key);  // Forgets the listeners of this key,
    void clearEvent();                        // and this one, with a small letter, those of all keys.

    // Queues the event. False when nobody listens to its key: then it is dropped.
    bool DispatchEvent(std::shared_ptr<BaseEvent> event);
    bool DispatchEvent(const std::string& key, std::shared_ptr<EventData> data);
    bool DispatchEvent(const std::string& key);
    template <class T>
    requires std::is_base_of_v<BaseEvent, T>
    bool DispatchEvent(T event) {
        return DispatchEvent(std::static_pointer_cast<BaseEvent>(std::make_shared<T>(std::move(event))));
    }

    // Delivers everything queued, what listeners dispatch meanwhile included.
    void Frame() override;

private:
    std::vector<Listener> ListenersOf(const std::string& key);

    const std::thread::id mainThread_ = std::this_thread::get_id();
    std::mutex eventLock_;  // Guards both, and is never held while a listener runs.
    std::map<std::string, std::vector<Listener>, std::less<>> dicEvent_;
    std::queue<std::shared_ptr<BaseEvent>> queueEvent_;
};
