/*
 * Changes where objects hang and lie, works out directions and moves objects over time. Place,
 * turn and size are relative to the parent, so the parent is set before them.
 */
#include "util/spare/TransformExtension.h"

#include <algorithm>
#include <numbers>

#include "engine/time/Clock.h"

void TransformExtension::ChangeParent(SceneObject* object, SceneObject* parent, bool resetMat) {
    if (!object) return;
    object->SetParent(parent);
    if (resetMat) Reset(object);
}

void TransformExtension::Reset(SceneObject* object) {
    if (!object) return;
    object->SetScale(1);
    object->SetTurn(0);
    object->SetLocalPosition({});
}

int TransformExtension::GetActiveChildCount(const SceneObject& object) {
    return int(
        std::ranges::count_if(object.Children(), [](const auto& child) { return child->IsActiveSelf(); }));
}

std::optional<float> TransformUtil::ToRotation(Vec2 dir) {
    // The zero vector points nowhere, though atan2 would still give an angle for it.
    if (dir == Vec2()) return {};
    // In degrees from -180 to 180: (0, 1) gives 90.
    return std::atan2(dir.y, dir.x) * 180 / std::numbers::pi_v<float>;
}

void TransformUtil::CopyTransform(const SceneObject& src, SceneObject& dst) {
    dst.SetParent(src.Parent());
    dst.SetLocalPosition(src.LocalPosition());
    dst.SetTurn(src.Turn());
    dst.SetScale(src.Scale());
}

Routine TransformUtil::Easing(Ref<SceneObject> o, Ref<SceneObject> startPos, Ref<SceneObject> endPos,
                              float duration) {
    // Time starts at one frame, so the first step already moves. A duration of 1 with frames of
    // 0.25 gives the shares 0.25, 0.5 and 0.75.
    for (float time = Clock::FrameTime(); time < duration; time += Clock::FrameTime()) {
        o->SetPosition(Mix(startPos->Position(), endPos->Position(), time / duration));
        co_await NextFrame();
    }
    // Lands exactly on the end, which the loop leaves out. With a duration of zero this is the
    // only move.
    o->SetPosition(endPos->Position());
}
