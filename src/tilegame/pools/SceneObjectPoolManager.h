#pragma once

#include <functional>
#include <map>
#include <string>

#include "tilegame/pools/SceneObjectPool.h"

// The tile game's pools, one for each template.
class SceneObjectPoolManager {
public:
    // The pools hang below this object, which no scene change touches.
    explicit SceneObjectPoolManager(SceneObject* root);
    // Everything that came from them goes too, wherever it is.
    ~SceneObjectPoolManager();

    // The template's pool. Only a new one is filled, with so many objects.
    SceneObjectPool& GetSceneObjectPool(const std::string& path, int initialSize);

    // An object of the template, shown and ready for use; none when there is no such template.
    SceneObject* SpawnSceneObject(const std::string& path);
    // Takes an object back into the pool that it came from. One that came from none is destroyed.
    void RecycleSceneObject(SceneObject* object);

    // ---- Spare: the game does without these ----

    SceneObject* Root() const { return m_PoolRoot_.Get(); }
    void RecycleAllSpawnedObjects();
    void PreloadSceneObjectAsync(const std::string& path, int count, std::function<void()> callback);

private:
    Ref<SceneObject> m_PoolRoot_;
    std::map<std::string, SceneObjectPool> m_SceneObjectPools_;
};
