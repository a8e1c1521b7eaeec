/*
 * Walks the tree below an object depth first, in two separate ways. The conditional search is a
 * recursion that stops at its first hit. VisitChildren goes through the whole tree, and the
 * searches that gather a list are built on it, so they add their finds in the order of the walk.
 */
#include "util/spare/SceneObjectVisitor.h"

SceneObject* SceneObjectVisitor::FindChildInCondition(const SceneObject* object, const condition& cond) {
    if (!object) return nullptr;
    for (const auto& child : object->Children()) {
        if (cond(*child)) return child.get();
        // A hit deeper down is handed straight up through the levels, so later siblings are not
        // tested.
        if (SceneObject* found = FindChildInCondition(child.get(), cond)) return found;
    }
    return nullptr;
}

SceneObject* SceneObjectVisitor::FindChild(const SceneObject* object, std::string_view name) {
    return object ? object->FindDeep(name) : nullptr;
}

void SceneObjectVisitor::VisitChildren(const SceneObject* object,
                                       const std::function<void(SceneObject&)>& fn) {
    if (!object) return;
    // Count and child are read anew on each turn. The function must leave the child it gets alive,
    // because the walk goes on below it afterwards.
    for (std::size_t i = 0; i < object->ChildCount(); ++i) {
        SceneObject& child = object->Child(i);
        fn(child);
        VisitChildren(&child, fn);
    }
}

void SceneObjectVisitor::FindChildrenInCondition(const SceneObject* object, std::vector<SceneObject*>& objs,
                                                 const condition& cond) {
    VisitChildren(object, [&](SceneObject& child) {
        if (cond(child)) objs.push_back(&child);
    });
}

void SceneObjectVisitor::FindChildren(const SceneObject* object, std::string_view name,
                                      std::vector<SceneObject*>& objs) {
    FindChildrenInCondition(object, objs, [name](const SceneObject& child) { return child.name == name; });
}
