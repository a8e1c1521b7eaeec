/*
 * Moves objects along curves in two independent ways. A component started by InitData works out
 * its place anew in each Frame from the time gone by, while DoBezier needs no component and lets a
 * tween walk along points laid out beforehand.
 */
#include "ui/effects/spare/FlyTransformEffect.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "ui/effects/EffectManager.h"
#include "ui/effects/spare/BezierUtils.h"

namespace {

REGISTER_COMPONENT(FlyTransformEffect);

constexpr float pointsASecond = 20;

}  // namespace

void FlyTransformEffect::InitData(Vec2 srcPos, Vec2 controlPos, Vec2 destPos, float time, float delay,
                                  Callback<> action) {
    SrcPos_ = srcPos;
    ControlPos_ = controlPos;
    DestPos_ = destPos;
    TimeTotal_ = time;
    TimeDelay_ = delay;
    Tick_ = 0;
    CallBack_ = std::move(action);
    Owner().SetPosition({srcPos, Owner().Position().z});
}

void FlyTransformEffect::Frame() {
    if (TimeDelay_ > 0) {
        TimeDelay_ -= Clock::FrameTime();
        return;
    }
    // Asked before the step, so the callback comes one frame after the object is placed at the
    // end, and only once, as it is emptied first.
    if (Tick_ >= TimeTotal_) return std::exchange(CallBack_, {})();
    Tick_ += Clock::FrameTime();
    const Vec2 at = EffectManager::Bezier(Tick_ / TimeTotal_, SrcPos_, ControlPos_, DestPos_);
    Owner().SetPosition({at, Owner().Position().z});
}

void FlyTransformEffect::DoBezier(SceneObject& transform, Vec3 srcPos, Vec3 destPos, float time,
                                  Callback<> action) {
    const auto way = GenerateBezierPoints(srcPos, destPos, int(std::ceil(time * pointsASecond)));
    const auto follow = [way, object = Ref(&transform)](float at) {
        // At 2.25 the object is a quarter of the way from way[2] to way[3]; at the last index both
        // points are the same, so nothing is read past the end.
        const std::size_t end = way.size() - 1, from = std::min(std::size_t(at), end);
        object->SetPosition(Mix(way[from], way[std::min(from + 1, end)], at - float(from)));
    };
    Tween::Number(0, float(way.size() - 1), time, follow, &transform).OnComplete(std::move(action));
}

std::vector<Vec3> FlyTransformEffect::GenerateBezierPoints(Vec3 start, Vec3 end, int count) {
    const Vec3 bend{EffectManager::ControlPoint(start.XY(), end.XY(), 0.4f), start.z};
    auto points = BezierUtils::GetBeizerList(start, bend, end, count);
    // Makes the way begin exactly at the start, and keeps it from being empty, which DoBezier's
    // size() - 1 relies on.
    points.insert(points.begin(), start);
    return points;
}
