/*
 * Clones a picture several times and moves each clone along a curve by a routine of its own. All
 * set out together, but each takes a little longer than the one before, and so they arrive in
 * turn. A routine ends by calling back, also when its clone has been destroyed on the way.
 */
#include "ui/effects/TransformFly.h"

#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "framework/RoutineManager.h"
#include "ui/effects/EffectManager.h"

namespace {

constexpr float secondsBetween = 0.15f;

}  // namespace

float TransformFly::FlyToTargetTransform(Vec3 srcPos, SceneObject& target, const SceneObject& flyPrefab,
                                         const SceneObject* attachEffect, SceneObject* parent,
                                         const FlyData& data, Callback<int> callback, float delayCallback) {
    const Vec2 from = srcPos.XY(), to = target.Position().XY();
    // The bend is worked out once, here; a target that moves later shifts only the end of the
    // curve.
    return Fly({from, getControlType(from, to, data.controlType), to, &target}, srcPos, flyPrefab,
               attachEffect, parent, data, callback, delayCallback);
}

float TransformFly::Fly(const Path& path, Vec3 srcPos, const SceneObject& flyPrefab,
                        const SceneObject* attachEffect, SceneObject* parent, const FlyData& data,
                        const Callback<int>& callback, float delayCallback) {
    for (int i = 0; i < data.objCount; ++i) {
        SceneObject& copy = flyPrefab.Clone(parent);
        copy.SetPosition(srcPos);
        copy.SetActive(true);
        if (attachEffect) attachEffect->Clone(&copy).SetLocalPosition({});
        const float seconds = data.duration + secondsBetween * float(i);
        if (data.scaleAnimate) Tween::Scale(copy, {data.scaleTo, data.scaleTo, data.scaleTo}, seconds);
        // The routines outlive this call, so the callback is copied into each along with its
        // number.
        RoutineManager::Instance().StartRoutine(FlyOne(
            &copy, path, seconds, [callback, i] { callback(i); }, delayCallback));
    }
    // Three copies with a duration of 1 take 1, 1.15 and 1.3 seconds; 1.45 is given back, one step
    // after the last.
    return data.duration + secondsBetween * float(data.objCount);
}

Routine TransformFly::FlyOne(Ref<SceneObject> object, Path path, float seconds, Callback<> arrived,
                             float delay) {
    for (float time = 0; object && time < seconds - Clock::Hair;) {
        co_await NextFrame();
        time += Clock::FrameTime();
        // The clone may have been destroyed during the wait.
        if (!object) break;
        // Once the target is gone, path.to keeps its last place.
        if (path.target) path.to = path.target->Position().XY();
        const Vec2 at = EffectManager::Bezier(time / seconds, path.from, path.control, path.to);
        object->SetPosition({at, object->Position().z});
    }
    if (object) object->Destroy();
    if (delay == 0) co_await NextFrame();
    if (delay > 0) co_await Seconds(delay);
    arrived();
}

// The middle of the way, pushed aside by one unit of the world.
Vec2 TransformFly::getControlType(Vec2 source, Vec2 target, ControlType type) {
    const Vec2 way = target - source, middle = source + way * 0.5f;
    const Vec2 side = Vec2{way.y, -way.x} - middle;
    const float distance = std::hypot(side.x, side.y);
    // At distance 0 there is no direction to divide by; Left never goes beyond the point at middle
    // + side.
    if (distance == 0 || (type == ControlType::Left && distance <= 1)) return middle + side;
    return middle + side * ((type == ControlType::Left ? 1 : -1) / distance);
}
