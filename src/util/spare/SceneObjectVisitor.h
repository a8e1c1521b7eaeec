#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

// Searches what lies below an object, never the object itself: each child before its own children, hidden
// ones included. Below none there is nothing.
class SceneObjectVisitor {
public:
    using condition = std::function<bool(const SceneObject&)>;

    // The first one, or none.
    static SceneObject* FindChild(const SceneObject* object, std::string_view name);
    static SceneObject* FindChildInCondition(const SceneObject* object, const condition& cond);
    // All of them, added to the list.
    static void FindChildren(const SceneObject* object, std::string_view name,
                             std::vector<SceneObject*>& objs);
    static void FindChildrenInCondition(const SceneObject* object, std::vector<SceneObject*>& objs,
                                        const condition& cond);
    template <class T>
    static T* FindComponentInChildren(const SceneObject* object) {
        const SceneObject* owner =
            FindChildInCondition(object, [](const auto& child) { return child.template Get<T>(); });
        return owner ? owner->Get<T>() : nullptr;
    }
    static void VisitChildren(const SceneObject* object, const std::function<void(SceneObject&)>& fn);
    static void RemoveAllChildren(SceneObject& object) { object.DestroyChildren(); }
};

// The same below the object of a component.
class SceneComponentVisitor {
public:
    static SceneObject* FindChild(const Component& component, std::string_view name) {
        return SceneObjectVisitor::FindChild(&component.Owner(), name);
    }
    static void FindChildren(const Component& component, std::string_view name,
                             std::vector<SceneObject*>& objs) {
        SceneObjectVisitor::FindChildren(&component.Owner(), name, objs);
    }
};
