/*
 * Passes requests on to the pools.
 */
#include "tilegame/pools/SceneObjectPoolManager.h"

void SceneObjectPoolManager::RecycleAllSpawnedObjects() {
    for (auto& [path, pool] : m_SceneObjectPools_) pool.RecycleAllObjects();
}

void SceneObjectPoolManager::PreloadSceneObjectAsync(const std::string& path, int count,
                                                     std::function<void()> callback) {
    // Size 0 keeps a new pool empty for now: nothing is made in this frame, and the pool makes all
    // of them later.
    GetSceneObjectPool(path, 0).PreloadObjectAysnc(count, std::move(callback));
}
