#pragma once

#include <optional>
#include <vector>

#include "engine/objects/Geometry.h"
#include "framework/SubSystem.h"

class SceneObject;

enum class GameInfoType { Unit = 0, MatNode = 1 };

// What an object is in the play.
struct GameplayInfo {
    int id = 0;
    GameInfoType type = GameInfoType::Unit;
};

// Knows which objects take part in the play, so that whoever touches a part of one finds out what it belongs
// to.
class GameplayInfoManager : public GlobalSystem<GameplayInfoManager> {
public:
    // Throws std::logic_error for an object that is known already.
    void Register(SceneObject& object, GameplayInfo info);
    void UnRegister(const SceneObject& object);
    // What the object is, or the nearest above it, looking at so many; none when none of them is known.
    std::optional<GameplayInfo> QueryByTransform(const SceneObject* object, int queryDeep) const;
    // The same for what a finger would touch at this point of the screen. Only layers whose bit is set count.
    std::optional<GameplayInfo> QueryByRaycast(Vec2 screen, unsigned layerMask, int queryDeep) const;

private:
    struct Known {
        Ref<SceneObject> object;
        GameplayInfo info;
    };
    std::vector<Known> _infos_;
};
