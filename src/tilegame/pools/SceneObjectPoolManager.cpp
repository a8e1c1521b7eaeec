/*
 * Keeps one pool for each template path. A spawned object carries that path in its
 * SpawnedObjectInfo, and this is how it finds its way back.
 */
#include "tilegame/pools/SceneObjectPoolManager.h"

#include "engine/objects/SceneObject.h"
#include "util/DebugUtil.h"

SceneObjectPoolManager::SceneObjectPoolManager(SceneObject* root) : m_PoolRoot_(root) {
    if (!m_PoolRoot_) DebugUtil::LogError("### 对象池初始化失败 ### the pool of objects has no root");
}

SceneObjectPoolManager::~SceneObjectPoolManager() {
    for (auto& [path, pool] : m_SceneObjectPools_) pool.Clear();
}

SceneObjectPool& SceneObjectPoolManager::GetSceneObjectPool(const std::string& path, int initialSize) {
    // Builds and fills a pool only when the path is new; otherwise initialSize has no effect.
    // Entries of a map stay where they are, so the reference outlives later additions.
    return m_SceneObjectPools_.try_emplace(path, path, m_PoolRoot_.Get(), initialSize).first->second;
}

SceneObject* SceneObjectPoolManager::SpawnSceneObject(const std::string& path) {
    return GetSceneObjectPool(path, 1).SpawnObject();
}

void SceneObjectPoolManager::RecycleSceneObject(SceneObject* object) {
    if (!object || object->IsGone()) return;
    const auto* info = object->Get<SpawnedObjectInfo>();
    // end() stands for both cases: an object without a path, and a path without a pool.
    const auto pool = info ? m_SceneObjectPools_.find(info->m_AssetPath) : m_SceneObjectPools_.end();
    if (pool != m_SceneObjectPools_.end()) return pool->second.RecycleObject(*object);

    DebugUtil::LogError("Error: Game Object pool for " + (info ? info->m_AssetPath : object->name) +
                        " does not exist. Destroying GameObject");
    object->Destroy();
}
