#pragma once

#include <string_view>

#include "util/SceneObjectWrapper.h"

class Button;

// The base of the small pieces that windows are put together from: a list's cells, bubbles, numbers that run
// up. Each stands around its root object and finds its own parts below that by their paths; an empty path is
// the root itself. What GetItem misses is written to the log, what TryGetItem misses isn't.
class UISceneObjectWrapper : public SceneObjectWrapper {
public:
    using SceneObjectWrapper::SceneObjectWrapper;

    SceneObject* TryGetItem(std::string_view key) const;
    SceneObject* GetItem(std::string_view key) const;

    template <class T>
    T* TryGetItem(std::string_view key = {}) const {
        const SceneObject* object = TryGetItem(key);
        return object ? object->Get<T>() : nullptr;
    }
    template <class T>
    T* GetItem(std::string_view key = {}) const {
        return GetItem<T>(GetItem(key));
    }
    template <class T>
    T* GetItem(const SceneObject* object) const {
        T* item = object ? object->Get<T>() : nullptr;
        if (object && !item) LogMissing(*object, ComponentType::Of<T>().name);
        return item;
    }

    // Lets a button do this and nothing else; none when there is no such button.
    Button* BindButton(std::string_view key, Callback<> action);
    Button* BindButton(Callback<> action);

private:
    void LogMissing(const SceneObject& object, std::string_view component) const;
};
