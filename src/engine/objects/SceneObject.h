#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

class UIRect;

// One node of what is on stage: it has a name, a place, children that move along with it, and components
// that make it do something. It owns its children and components; everybody else holds a Ref.
//
// The place of a node with a UIRect follows from its anchors; setting it moves the rectangle.
class SceneObject final : public Object {
public:
    // A new, empty object: in the open scene, or below a parent.
    static SceneObject& Make(std::string name, SceneObject* parent = nullptr);
    // A copy of a whole tree, hidden when the original is, with all that its components' FIELDS hold.
    // References between its nodes lead into the copy. It keeps the original's local place, or the place in
    // the world if asked.
    SceneObject& Clone(SceneObject* parent = nullptr, bool keepWorldPlace = false) const;
    // Afterwards it reads as gone, with everything below it; hooks that run meanwhile can still use it. Its
    // memory stays to the end of the frame, so code that destroys its own object may run to its end.
    void Destroy();
    // Destroys it after some seconds of game time.
    void DestroyAfter(float seconds);
    // Keeps the object when the scene changes. Only for objects without a parent.
    void KeepAcrossScenes();
    bool KeepsAcrossScenes() const { return keepsAcrossScenes_; }

    std::string name;
    int layer = 0;  // Cameras choose by it what they see; see Layers.

    // ---- The tree ----
    SceneObject* Parent() const { return parent_; }
    // Moves it below another parent, or to the top for none: last, in the same place of the world or, if
    // asked, in the same local place.
    void SetParent(SceneObject* parent, bool keepWorldPlace = true);
    std::size_t ChildCount() const { return children_.size(); }
    SceneObject& Child(std::size_t index) const { return *children_.at(index); }
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return children_; }
    void DestroyChildren();
    std::size_t SiblingIndex() const;
    void SetSiblingIndex(std::size_t index);          // Past the end means last: drawn over its siblings.
    bool IsBelow(const SceneObject& ancestor) const;  // An object counts as below itself.
    // The names from the top down to this object, with "/" between them.
    std::string Path() const;

    // The child at "A/B C/D", hidden ones included; none when missing.
    SceneObject* Find(std::string_view path) const;
    // The first object of this name below this one, depth first, hidden ones included.
    SceneObject* FindDeep(std::string_view name) const;
    // The first active object of this name or path in all that is on stage.
    static SceneObject* FindActive(std::string_view nameOrPath);
    // Everything without a parent, in drawing order.
    static std::vector<SceneObject*> OnStage();

    // ---- Shown and hidden ----
    void SetActive(bool active);
    bool IsActiveSelf() const { return activeSelf_; }
    bool IsActive() const { return active_; }  // With all its parents.

    // ---- Components ----
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(ComponentType::Of<T>()));
    }
    // Adds one by its registered name; none when there is no such class.
    Component* Add(std::string_view className);
    Component& Add(const ComponentType& type);
    template <class T>
    T* Get() const {
        for (const auto& component : components_)
            if (T* found = component->IsGone() ? nullptr : dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    Component* Get(std::string_view className) const;
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // All of a kind on this object and below, parents before children, hidden ones included.
    template <class T>
    std::vector<T*> GetAll() const {
        std::vector<T*> all;
        Collect(all);
        return all;
    }
    // The nearest of a kind, on this object or above it.
    template <class T>
    T* GetUpwards() const {
        for (auto object = this; object; object = object->parent_)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    // The component of a child by path, or none.
    template <class T>
    T* GetAt(std::string_view path) const {
        const SceneObject* child = Find(path);
        return child ? child->Get<T>() : nullptr;
    }
    void Remove(Component& component);
    const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }
    // Calls the operation of this name on every component that has it, in their order.
    bool Call(std::string_view method, const std::string& text = {});

    // ---- Its place ----
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Vec3 Position() const { return ToWorld().at; }
    void SetPosition(Vec3 position);
    float Turn() const { return turn_; }  // In degrees, against the clock.
    void SetTurn(float degrees);
    Vec3 Scale() const { return scale_; }
    void SetScale(Vec3 scale);
    void SetScale(float scale) { SetScale({scale, scale, scale}); }
    const Placement& ToWorld() const;

    // Its rectangle, when it has one. UIRect calls the second when its shape has changed.
    UIRect* Rectangle() const { return rectangle_; }
    void PlaceChanged();

private:
    friend class ObjectWorld;
    friend class Blueprint;
    friend class UIRect;

    SceneObject() = default;
    std::vector<std::unique_ptr<SceneObject>>& Siblings() const;
    std::unique_ptr<SceneObject> TakeOut();
    void UpdateActive();
    void SpreadActive(bool active, std::vector<Component*>& changed);
    void End();
    void KeepWorldPlace(const Placement& before, const Placement& parentBefore);
    template <class T>
    void Collect(std::vector<T*>& all) const {
        for (const auto& component : components_)
            if (T* found = component->IsGone() ? nullptr : dynamic_cast<T*>(component.get()))
                all.push_back(found);
        for (const auto& child : children_) child->Collect(all);
    }

    SceneObject* parent_ = nullptr;
    std::vector<std::unique_ptr<SceneObject>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    UIRect* rectangle_ = nullptr;
    Vec3 position_;
    Vec3 scale_{1, 1, 1};
    float turn_ = 0;
    bool activeSelf_ = true;
    bool active_ = false;
    bool keepsAcrossScenes_ = false;
    bool isLeaving_ = false;  // Being destroyed, or gone.
    mutable bool placeIsStale_ = true;
    mutable Placement toWorld_;
};
