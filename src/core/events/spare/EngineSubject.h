#pragma once

#include "core/events/EventManager.h"
#include "engine/objects/SceneObject.h"
#include "util/DebugUtil.h"

// Lets a scene object have notices of its own, for those who care about this object only.
class EngineSubject : public Component {
public:
    template <class T>
    bool Subscribe(Callback<const T&> handler) {
        return container_.Subscribe<T>(std::move(handler));
    }
    template <class T>
    bool Unsubscribe(const Callback<const T&>& handler) {
        return container_.Unsubscribe<T>(handler);
    }
    // A new notice for this object's subscribers, to be filled and raised.
    template <class T>
    T Notification() {
        return container_.Trigger<T>();
    }

private:
    SubjectAggregation container_;
};

// The notices of an object, for whoever has only that. When it has none, a warning says so, and nobody hears.
class SceneObject_EngineSubject {
public:
    template <class T>
    static bool Subscribe(const SceneObject* object, Callback<const T&> handler) {
        EngineSubject* subject = Find(object);
        return subject && subject->Subscribe<T>(std::move(handler));
    }
    template <class T>
    static bool Unsubscribe(const SceneObject* object, const Callback<const T&>& handler) {
        EngineSubject* subject = Find(object);
        return subject && subject->Unsubscribe<T>(handler);
    }
    template <class T>
    static T Notification(const SceneObject* object) {
        EngineSubject* subject = Find(object);
        return subject ? subject->Notification<T>() : T();
    }

private:
    static EngineSubject* Find(const SceneObject* object) {
        EngineSubject* subject = object ? object->Get<EngineSubject>() : nullptr;
        if (!subject) DebugUtil::LogWarning("{0} has no notices", object ? object->Path() : "no object");
        return subject;
    }
};
