#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

// A point that runs around a centre; angle 0 is straight above it, and it runs clockwise.
class M3ChasedXYCircle {
public:
    // In units, degrees, and degrees a second.
    M3ChasedXYCircle(Vec2 center, float radius, float angle, float speed)
        : m_Center_(center), m_R_(radius), m_CurAngle_(angle), m_AngleSpeed_(speed) {}

    void Update(float seconds) { m_CurAngle_ += m_AngleSpeed_ * seconds; }
    Vec2 GetCurPosition() const;

private:
    Vec2 m_Center_;
    float m_R_, m_CurAngle_, m_AngleSpeed_;
};

// An object that runs to such a point, goes along with it for a while, and comes back to where it stood. It
// keeps its depth.
class M3Chaser {
public:
    M3Chaser(SceneObject& object, M3ChasedXYCircle chased, float pursuit, float follow, float back);
    void Update(float seconds);

private:
    Vec2 PositionAt(float time) const;

    Ref<SceneObject> m_GO_;
    M3ChasedXYCircle m_ChaseObj_;
    float m_PursuitTime_, m_FollowTime_, m_BackTime_;
    float m_TimeCount_ = 0;
    Vec3 m_OrgPos_;
};

// Objects that chase for a fixed time: what a shuffled board looks like. Nothing but pictures move.
class M3ChaseMission {
public:
    explicit M3ChaseMission(float totalTime) : m_TotalTime_(totalTime) {}

    void AddChaser(M3Chaser chaser) { m_Chasers_.push_back(std::move(chaser)); }
    void Update(float seconds);
    bool Accomplished() const { return m_TimeCount_ > m_TotalTime_; }

private:
    std::vector<M3Chaser> m_Chasers_;
    float m_TotalTime_, m_TimeCount_ = 0;
};
