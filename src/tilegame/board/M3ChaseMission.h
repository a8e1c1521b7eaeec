#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/objects/SceneObject.h"

// A point that moves, for others to chase.
class M3ChasedObject {
public:
    virtual ~M3ChasedObject() = default;
    virtual void Update(float seconds) {}
    virtual Vec2 GetCurPosition() const = 0;
};

// One that runs around a centre; angle 0 is straight above it, and it runs clockwise.
class M3ChasedXYCircle : public M3ChasedObject {
public:
    // In units, degrees, and degrees a second.
    M3ChasedXYCircle(Vec2 center, float radius, float angle, float speed)
        : m_Center_(center), m_R_(radius), m_CurAngle_(angle), m_AngleSpeed_(speed) {}

    void Update(float seconds) override { m_CurAngle_ += m_AngleSpeed_ * seconds; }
    Vec2 GetCurPosition() const override;

private:
    Vec2 m_Center_;
    float m_R_, m_CurAngle_, m_AngleSpeed_;
};

// An object that runs to such a point, goes along with it for a while, and comes back to where it stood. It
// keeps its depth.
class M3Chaser {
public:
    M3Chaser(SceneObject& object, std::unique_ptr<M3ChasedObject> chased, float pursuit, float follow,
             float back);
    void Update(float seconds);

private:
    Vec2 PositionAt(float time) const;

    Ref<SceneObject> m_GO_;
    std::unique_ptr<M3ChasedObject> m_ChaseObj_;
    float m_PursuitTime_, m_FollowTime_, m_BackTime_;
    float m_TimeCount_ = 0;
    Vec3 m_OrgPos_;
};

// Objects that chase for a fixed time, and what follows then: what a shuffled board looks like. Nothing but
// pictures move.
class M3ChaseMission {
public:
    explicit M3ChaseMission(float totalTime, std::function<void()> finished = {})
        : m_TotalTime_(totalTime), m_FinCB_(std::move(finished)) {}

    void AddChaser(M3Chaser chaser) { m_Chasers_.push_back(std::move(chaser)); }
    void Update(float seconds);
    bool Accomplished() const { return m_TimeCount_ > m_TotalTime_; }

private:
    std::vector<M3Chaser> m_Chasers_;
    float m_TotalTime_, m_TimeCount_ = 0;
    std::function<void()> m_FinCB_;
};
