#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "core/events/EventSpawner.h"
#include "engine/objects/Callback.h"

// A notice that can be raised.
class ISubject {
public:
    virtual ~ISubject() = default;
    virtual void Trigger() = 0;
};

// Base of the notices by which accounts, downloads, the store and other services tell the game what has
// happened to them. Each kind is a class of its own, T. Raising one calls its subscribers at once, on the
// caller's thread; whom it reaches is settled when the EventManager makes it.
template <class T>
class Subject : public ISubject {
public:
    using Handler = Callback<const T&>;

    // Adds a subscriber, unless it is one already.
    bool Subscribe(Handler handler) {
        std::erase_if(handlers_, [](const Handler& known) { return known.IsGone(); });
        if (std::ranges::find(handlers_, handler) == handlers_.end()) handlers_.push_back(std::move(handler));
        return true;
    }

    // Calls the subscribers in their order. One that fails is logged, and the others are called all the same.
    void Trigger() override {
        for (const Handler& handler : handlers_) {
            try {
                Notify(handler);
            } catch (...) {
                LogCaught("a subscriber of a notice");
            }
        }
    }
    // Tells one alone, whether he subscribes or not.
    void Notify(const Handler& handler) const { handler(static_cast<const T&>(*this)); }
    // Calls the subscribers on the main thread, in its next frame; any thread may ask for that.
    void TriggerInMainThread() {
        EventSpawner::Instance().TriggerInMainThread(std::make_shared<T>(static_cast<const T&>(*this)));
    }

    // ---- Spare: the game does without these ----

    bool Unsubscribe(const Handler& handler) {
        std::erase(handlers_, handler);
        return true;
    }

private:
    std::vector<Handler> handlers_;
};
