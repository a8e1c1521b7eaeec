#pragma once

#include <cstdint>
#include <string>

#include "engine/objects/SceneObject.h"

// Whether a place, a turn or a size is meant as its parent sees it, or as it is in the world.
enum class Space { Self, World };

// Holds an object that may be missing, or go away at any time. Whatever is asked of a missing one does
// nothing and answers with the plainest value, so that the small classes built on this never have to ask
// first.
class SceneObjectWrapper : public Object {
public:
    explicit SceneObjectWrapper(SceneObject* object);

    SceneObject* GetSceneObject() const { return _sceneObject_.Get(); }
    std::string Name() const;
    void SetName(const std::string& name);
    // Its own switch, whatever its parents say.
    bool IsActive() const;
    void SetActive(bool active);
    Vec3 GetPosition(Space space) const;
    void SetPosition(Vec3 position, Space space);

    // ---- Spare: the game does without these ----

    // A number that no other object has at the same time; 0 when it is missing.
    std::uintptr_t GetInstanceID() const { return reinterpret_cast<std::uintptr_t>(_sceneObject_.Get()); }
    // Its name and its parent's, written together.
    std::string GetNameMark() const;
    int GetLayer() const;
    void SetLayer(int layer);

    float GetRotation(Space space) const;  // In degrees, against the clock.
    void SetRotation(float degrees, Space space);
    Vec3 GetScale(Space space) const;
    // Nothing can be sized to nothing: every factor must be above 0.
    void SetScale(float scale);
    void SetScale(Vec3 scale, Space space);
    // Its own x axis and y axis in the world.
    Vec3 GetRight() const;
    Vec3 GetUp() const;
    Vec3 TransformPoint(Vec3 point) const;
    Vec3 InverseTransformPoint(Vec3 point) const;
    // The same for directions, which don't care where it lies.
    Vec3 TransformVector(Vec3 direction) const;
    Vec3 InverseTransformVector(Vec3 direction) const;

    SceneObject* GetParent() const;
    int GetChildCount() const;
    // Unless it keeps its place in the world, it moves to its parent's own place, unturned.
    void SetParent(SceneObject* parent, bool keepWorldPlace);
    void SetParent(const SceneObjectWrapper* parent, bool keepWorldPlace);
    void AttachChild(SceneObject* child, Vec3 position = {}, float degrees = 0, Vec3 scale = {1, 1, 1});
    void AttachChild(SceneObjectWrapper& child, Vec3 position = {}, float degrees = 0,
                     Vec3 scale = {1, 1, 1});
    // Moves it to the top of the scene, where it lies.
    static void DetachChild(SceneObject* child);
    static void DetachChild(const SceneObjectWrapper& child) { DetachChild(child.GetSceneObject()); }

protected:
    Ref<SceneObject> _sceneObject_;
};
