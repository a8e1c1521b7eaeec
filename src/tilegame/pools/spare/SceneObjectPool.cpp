#include "tilegame/pools/SceneObjectPool.h"

#include "framework/RoutineManager.h"

static Routine InNextFrame(std::function<void()> action) {
    co_await NextFrame();
    action();
}

void SceneObjectPool::PreloadObjectAysnc(int count, std::function<void()> callback) {
    const auto make = [this, count, callback = std::move(callback)] {
        for (int i = 0; i < count; ++i)
            if (!InstantiatePooledObject()) return;
        if (callback) callback();
    };
    RoutineManager::Instance().StartRoutine(InNextFrame(Bound(this, make)));
}

void SceneObjectPool::RecycleAllObjects() {
    ForgetDestroyed();
    for (const auto& object : std::vector(m_spawnedObjects_))
        if (object) RecycleObject(*object);
}
