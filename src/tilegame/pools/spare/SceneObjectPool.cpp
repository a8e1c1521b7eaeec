/*
 * Fills a pool from the next frame on, and takes back everything that is out.
 */
#include "tilegame/pools/SceneObjectPool.h"

#include "core/timers/TimeScheduler.h"

void SceneObjectPool::PreloadObjectAysnc(int count, std::function<void()> callback) {
    const auto make = [this, count, callback = std::move(callback)] {
        for (int i = 0; i < count; ++i)
            if (!InstantiatePooledObject()) return;
        if (callback) callback();
    };
    TimeScheduler::NextFrame(Bound(this, make));
}

void SceneObjectPool::RecycleAllObjects() {
    ForgetDestroyed();
    // Goes through a copy, because RecycleObject erases from m_spawnedObjects_ and would upset a
    // loop over it.
    for (const auto& object : std::vector(m_spawnedObjects_))
        if (object) RecycleObject(*object);
}
