/*
 * Keeps a list of objects with their infos and searches it from an object upwards through its
 * parents. A query by screen point first finds the object there, then takes the same way.
 */
#include "util/spare/GameplayInfoManager.h"

#include <stdexcept>

#include "engine/objects/SceneObject.h"
#include "engine/ui/Touch.h"

void GameplayInfoManager::Register(SceneObject& object, GameplayInfo info) {
    // Depth 1 looks at the object alone, so a child of a registered object can still be
    // registered.
    if (QueryByTransform(&object, 1)) throw std::logic_error(object.name + " is registered already");
    std::erase_if(_infos_, [](const Known& known) { return !known.object; });
    _infos_.push_back({&object, info});
}

void GameplayInfoManager::UnRegister(const SceneObject& object) {
    std::erase_if(_infos_, [&](const Known& known) { return known.object == &object; });
}

std::optional<GameplayInfo> GameplayInfoManager::QueryByTransform(const SceneObject* object,
                                                                  int queryDeep) const {
    // Depth 2 looks at the object and its parent; the nearest known one wins. Null gives none.
    for (; object && queryDeep > 0; object = object->Parent(), --queryDeep)
        for (const Known& known : _infos_)
            if (known.object == object) return known.info;
    return {};
}

std::optional<GameplayInfo> GameplayInfoManager::QueryByRaycast(Vec2 screen, unsigned layerMask,
                                                                int queryDeep) const {
    // The shift comes before the &: mask 5 lets layers 0 and 2 count.
    const auto counts = [=](const SceneObject& object) { return (layerMask >> object.layer & 1) != 0; };
    return QueryByTransform(Touch::ObjectAt(screen, counts), queryDeep);
}
