#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"

// A component whose object is used many times over, and that wants to know when a turn begins and ends.
class PoolableComponent {
public:
    virtual ~PoolableComponent() = default;
    virtual void OnSpawn() = 0;
    virtual void OnDespawn() = 0;
};

// Remembers on an object which pool it came from.
class SpawnedObjectInfo : public Component {
public:
    std::string m_AssetPath;
    FIELDS(SpawnedObjectInfo, m_AssetPath)
};

// The objects of one template that come and go all the time, such as the tiles of the board. They are made
// ahead, wait hidden below a holder, and are handed out and taken back instead of being made anew. Whoever
// has one may put it anywhere; one that is destroyed there, with its scene perhaps, is forgotten.
class SceneObjectPool : public Object {
public:
    SceneObjectPool(std::string assetPath, SceneObject* parent, int initialSize);
    // Destroys its objects, those that are out as well.
    void Clear();

    // Shows the object that has waited longest. When none waits, twice as many are made as the last time.
    // None only when there is no such template.
    SceneObject* SpawnObject();
    // Hides an object and keeps it for the next time. One that isn't out is left alone, with an error line.
    void RecycleObject(SceneObject& object);

    // Makes objects ahead.
    SceneObject* InstantiatePooledObject();
    void InstantiatePooledObjects(int numberOfObjects);

    // ---- Spare: the game does without these ----

    void RecycleAllObjects();
    // Makes so many ahead from the next frame on; calls back when they are there, and never when there is no
    // such template.
    void PreloadObjectAysnc(int count, std::function<void()> callback);

private:
    SceneObject& Holder();
    void ForgetDestroyed();

    std::string m_AssetPath_;
    Ref<SceneObject> parent_, holder_;
    std::deque<Ref<SceneObject>> m_PooledObjects_;
    std::vector<Ref<SceneObject>> m_spawnedObjects_;  // In the order in which they were handed out.
    int m_LastCreatedAmount_ = 0;
};
