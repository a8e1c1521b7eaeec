#pragma once

#include <map>
#include <typeindex>

#include "core/events/Subject.h"
#include "framework/Singleton.h"

// Who wants to hear of which kind of notice.
class SubjectAggregation {
public:
    template <class T>
    bool Subscribe(Callback<const T&> handler) {
        return Known<T>().Subscribe(std::move(handler));
    }
    // A new notice for those who subscribe now, to be filled and raised.
    template <class T>
    T Trigger() {
        return Known<T>();
    }

    // ---- Spare: the game does without these ----

    template <class T>
    bool Unsubscribe(const Callback<const T&>& handler) {
        return Known<T>().Unsubscribe(handler);
    }

private:
    // The one notice of each kind that is never raised, and only keeps the subscribers.
    template <class T>
    T& Known() {
        auto& known = msgTemplates_[typeid(T)];
        if (!known) known = std::make_unique<T>();
        return static_cast<T&>(*known);
    }

    std::map<std::type_index, std::unique_ptr<ISubject>> msgTemplates_;
};

// The bus between the game and the services it stands on: one class for each kind of notice, delivered inside
// the call. What happens in the game itself goes through the EventDispatcher.
//
//     EventManager::Instance().Subscribe<DownloadFileEvent>(Bound(this, &DownloadBar::OnFile));
//     EventManager::Instance().Trigger<DownloadFileEvent>().Data(name, "finish", "", size).Trigger();
class EventManager : public SubjectAggregation, public Singleton<EventManager> {
    friend class Singleton<EventManager>;
};
