/*
 * Moves each object to a place worked out afresh from the time that has passed: the mission hands
 * a frame's seconds to its chasers, and each moves its goal before it places itself between home
 * and that goal.
 */
#include "tilegame/board/M3ChaseMission.h"

#include <cmath>
#include <numbers>

Vec2 M3ChasedXYCircle::GetCurPosition() const {
    const float angle = m_CurAngle_ * std::numbers::pi_v<float> / 180;
    return m_Center_ + Vec2{std::sin(angle), std::cos(angle)} * m_R_;
}

M3Chaser::M3Chaser(SceneObject& object, std::unique_ptr<M3ChasedObject> chased, float pursuit, float follow,
                   float back)
    : m_GO_(&object),
      m_ChaseObj_(std::move(chased)),
      m_PursuitTime_(pursuit),
      m_FollowTime_(follow),
      m_BackTime_(back),
      m_OrgPos_(object.Position()) {}

void M3Chaser::Update(float seconds) {
    m_ChaseObj_->Update(seconds);
    m_TimeCount_ += seconds;
    if (m_GO_) m_GO_->SetPosition({PositionAt(m_TimeCount_), m_OrgPos_.z});
}

// With times of 0.5, 1 and 0.5, a call at 1.75 has 0.25 left after the first two, so it is half
// way home.
Vec2 M3Chaser::PositionAt(float time) const {
    const Vec2 home = m_OrgPos_.XY(), goal = m_ChaseObj_->GetCurPosition();
    if (time < m_PursuitTime_) return Mix(home, goal, time / m_PursuitTime_);
    time -= m_PursuitTime_ + m_FollowTime_;
    if (time < 0) return goal;
    return time < m_BackTime_ ? Mix(goal, home, time / m_BackTime_) : home;
}

// The callback runs once, in the frame that passes the total; later calls return at the top.
void M3ChaseMission::Update(float seconds) {
    if (Accomplished()) return;
    m_TimeCount_ += seconds;
    for (M3Chaser& chaser : m_Chasers_) chaser.Update(seconds);
    if (Accomplished() && m_FinCB_) m_FinCB_();
}
