#include "tilegame/pools/SceneObjectPool.h"

#include <algorithm>
#include <utility>

#include "assets/ResourcesManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(SpawnedObjectInfo);

}  // namespace

SceneObjectPool::SceneObjectPool(std::string assetPath, SceneObject* parent, int initialSize)
    : m_AssetPath_(std::move(assetPath)), parent_(parent) {
    Holder();
    if (initialSize > 0) InstantiatePooledObjects(initialSize);
}

// Without a parent it goes with the scene in which it was made, and the next one needs another.
SceneObject& SceneObjectPool::Holder() {
    if (!holder_) {
        holder_ = &SceneObject::Make(m_AssetPath_);
        CommonUtils::AddChild(parent_.Get(), holder_.Get());
    }
    return *holder_;
}

void SceneObjectPool::Clear() {
    for (const Ref<SceneObject>& object : std::exchange(m_spawnedObjects_, {}))
        if (object) object->Destroy();
    if (holder_) holder_->Destroy();
    m_PooledObjects_.clear();
}

void SceneObjectPool::ForgetDestroyed() {
    const auto isGone = [](const Ref<SceneObject>& object) { return !object; };
    std::erase_if(m_PooledObjects_, isGone);
    std::erase_if(m_spawnedObjects_, isGone);
}

SceneObject* SceneObjectPool::InstantiatePooledObject() {
    SceneObject* object = ResourcesManager::Instance().LoadTemplate(m_AssetPath_, &Holder());
    if (!object) {
        DebugUtil::LogError("!!!!!!!!!!! prefab丢失:" + m_AssetPath_ + " is missing");
        return nullptr;
    }
    m_PooledObjects_.emplace_back(object);
    object->SetActive(false);
    return object;
}

// A missing template is reported once a try: it doesn't get better, and must not be tried ever more often.
void SceneObjectPool::InstantiatePooledObjects(int numberOfObjects) {
    for (int i = 0; i < numberOfObjects; ++i)
        if (!InstantiatePooledObject()) return;
    m_LastCreatedAmount_ = numberOfObjects;
}

// Twice as many come each time, but not in place of those that went with their scene: there would soon be
// thousands.
SceneObject* SceneObjectPool::SpawnObject() {
    ForgetDestroyed();
    const int inUse = std::min(m_LastCreatedAmount_, int(m_spawnedObjects_.size()));
    if (m_PooledObjects_.empty()) InstantiatePooledObjects(std::max(1, 2 * inUse));
    if (m_PooledObjects_.empty()) return nullptr;

    SceneObject& object = *m_PooledObjects_.front();
    m_PooledObjects_.pop_front();
    object.SetActive(true);
    m_spawnedObjects_.emplace_back(&object);
    object.GetOrAdd<SpawnedObjectInfo>().m_AssetPath = m_AssetPath_;
    if (auto* user = object.Get<PoolableComponent>()) user->OnSpawn();
    return &object;
}

void SceneObjectPool::RecycleObject(SceneObject& object) {
    const auto isIt = [&object](const Ref<SceneObject>& spawned) { return spawned == &object; };
    if (std::ranges::none_of(m_spawnedObjects_, isIt)) {
        const std::string line(62, '#');
        DebugUtil::LogError(line);
        DebugUtil::LogError("#### 试图重复归还对象:" + object.name + " #### given back twice");
        DebugUtil::LogError(line);
        return;
    }
    if (auto* user = object.Get<PoolableComponent>()) user->OnDespawn();
    std::erase_if(m_spawnedObjects_, isIt);
    object.SetActive(false);
    object.SetParent(&Holder(), false);
    m_PooledObjects_.emplace_back(&object);
}
