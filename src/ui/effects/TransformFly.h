#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

// Lets copies of a picture fly in a bow, one shortly after the other: coins from where they were won to the
// bar at the top. They go on when the window that sent them closes, and follow a target that moves; one that
// vanishes is still flown to where it was last.
class TransformFly {
public:
    enum class ControlType { Left, Right };  // To which side the bow bends.

    struct FlyData {
        int objCount = 3;
        float duration = 1;  // Of the first one; each takes a little longer than the one before.
        bool scaleAnimate = false;
        float scaleTo = 1;  // Their size at the end.
        ControlType controlType = ControlType::Left;
        Ref<SceneObject> targetTF;  // For callers that have a target of their own.
    };

    // The callback hears of each copy by its number, once, also when something has taken it away before it
    // could arrive; below 0 it hears at once, else after so many seconds. Gives back when all is over.
    static float FlyToTargetTransform(Vec3 srcPos, SceneObject& target, const SceneObject& flyPrefab,
                                      const SceneObject* attachEffect, SceneObject* parent,
                                      const FlyData& data, Callback<int> callback, float delayCallback = -1);
    // What a bow of that side bends towards.
    static Vec2 getControlType(Vec2 source, Vec2 target, ControlType type);

    // ---- Spare: the game does without these ----

    static float FlyToTargetPos(Vec3 srcPos, Vec3 targetPos, const SceneObject& flyPrefab,
                                const SceneObject* attachEffect, SceneObject* parent, const FlyData& data,
                                Callback<int> callback, float delayCallback = -1);

private:
    struct Path {
        Vec2 from, control, to;
        Ref<SceneObject> target;  // None for a fixed place.
    };
    static float Fly(const Path& path, Vec3 srcPos, const SceneObject& flyPrefab,
                     const SceneObject* attachEffect, SceneObject* parent, const FlyData& data,
                     const Callback<int>& callback, float delayCallback);
    static Routine FlyOne(Ref<SceneObject> object, Path path, float seconds, Callback<> arrived, float delay);
};
