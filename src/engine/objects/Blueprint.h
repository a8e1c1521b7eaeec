#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/objects/SceneObject.h"

// Which copy stands for which original, while trees are copied.
class CopiedObjects {
public:
    void Add(const Object& original, Object& copy);
    // None when it wasn't copied.
    Object* Of(const Object* original) const;
    const std::vector<std::pair<const Object*, Object*>>& All() const { return pairs_; }

private:
    mutable std::vector<std::pair<const Object*, Object*>> pairs_;
    mutable bool areSorted_ = false;
};

// Nodes behind the stage: they have places and components with their fields, but no hook of theirs ever runs.
// Templates are kept as such trees; what comes on stage is a copy.
class Blueprint {
public:
    // The layer of nodes that take over their parent's when they come on stage.
    static constexpr int likeParent = -1;

    static std::unique_ptr<SceneObject> Node(std::string name);
    static SceneObject& Append(SceneObject& parent, std::unique_ptr<SceneObject> child);
    // The node's component of this class; a new one when it has none.
    static Component& GetOrAdd(SceneObject& node, const ComponentType& type);

    static void SetEnabled(Component& component, bool enabled) { component.enabled_ = enabled; }
    static void SetActive(SceneObject& node, bool active) { node.activeSelf_ = active; }
    static UIRect& Rectangle(SceneObject& node);

    // A copy of a whole tree, on stage or not, still without hooks. References inside the tree lead into the
    // copy, others stay.
    static std::unique_ptr<SceneObject> Copy(const SceneObject& tree, CopiedObjects& copies);
    static std::vector<std::unique_ptr<SceneObject>> TakeChildren(SceneObject& tree) {
        return std::exchange(tree.children_, {});
    }
    // Puts trees on stage together: their components exist before the first is created, and all are created
    // before any is shown.
    static void Enter(std::vector<std::unique_ptr<SceneObject>> trees, SceneObject* parent);

private:
    friend class SceneObject;
    static Component& Add(SceneObject& node, const ComponentType& type);
    static std::unique_ptr<SceneObject> CopyNode(const SceneObject& original, CopiedObjects& copies,
                                                 std::vector<Component*>& referring);
    static void Prepare(SceneObject& node, std::vector<Component*>& components);
};
