/*
 * Builds a flat curve from two positions, bent as data.controlType says, and leaves the flight to
 * Fly, which also gets srcPos whole, as the curve has no z.
 */
#include "ui/effects/TransformFly.h"

float TransformFly::FlyToTargetPos(Vec3 srcPos, Vec3 targetPos, const SceneObject& flyPrefab,
                                   const SceneObject* attachEffect, SceneObject* parent, const FlyData& data,
                                   Callback<int> callback, float delayCallback) {
    const Vec2 from = srcPos.XY(), to = targetPos.XY();
    return Fly({from, getControlType(from, to, data.controlType), to, nullptr}, srcPos, flyPrefab,
               attachEffect, parent, data, callback, delayCallback);
}
