#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

// Moves its object along a bow, once. FlyEffectManager puts one on each copy that it sends.
class FlyTransformEffect : public Component {
public:
    // Sets out after a delay, bends towards the control point, and calls back when it is there.
    void InitData(Vec2 srcPos, Vec2 controlPos, Vec2 destPos, float time, float delay, Callback<> action);

    // Sends any object along a bow that is never the same.
    static void DoBezier(SceneObject& transform, Vec3 srcPos, Vec3 destPos, float time, Callback<> action);
    static std::vector<Vec3> GenerateBezierPoints(Vec3 start, Vec3 end, int count);

    void Frame() override;

private:
    Vec2 SrcPos_, ControlPos_, DestPos_;
    float TimeTotal_ = 0, TimeDelay_ = 0, Tick_ = 0;
    Callback<> CallBack_;
};
