/*
 * Moves an object along keyed curves from a stored origin to DestPoint. DoCurve sets the time to
 * zero, Frame adds to it, and Pose reads each curve at that time and writes the position once at
 * the end. Only Reset ends this, so after the last key the object still follows a goal that moves.
 */
#include "ui/widgets/CurveAttr.h"

#include <algorithm>

#include "engine/time/Clock.h"

namespace {

REGISTER_COMPONENT(CurveAttr);

}  // namespace

void CurveAttr::UpdateOrg() {
    m_OrgPos_ = Owner().Position();
    hasOrigin_ = true;
}

void CurveAttr::DoCurve() {
    // Called before Started, it would otherwise fly from an origin that was never taken.
    if (!hasOrigin_) UpdateOrg();
    m_Time_ = 0;
    m_Animate_ = true;
}

float CurveAttr::Length() const {
    float length = 0;
    // The last key must be the latest one. Curves of 0.5 and 0.8 seconds give 0.8, no keys at all
    // give 0.
    for (const Curve& curve : Curves)
        if (!curve.keys.empty()) length = std::max(length, curve.keys.back().at);
    return length;
}

void CurveAttr::Reset() {
    m_Time_ = 0;
    m_Animate_ = false;
    // Posed at time 0 while the handlers are still bound, so that what they drive goes back as
    // well. The origin is set afterwards, because a y curve may have put the object elsewhere.
    Pose();
    handlers_.clear();
    if (hasOrigin_) Owner().SetPosition(m_OrgPos_);
}

void CurveAttr::Frame() {
    if (!m_Animate_) return;
    m_Time_ += Clock::FrameTime();
    Pose();
}

void CurveAttr::Pose() {
    const Vec3 goal = DestPoint ? DestPoint->Position() : m_OrgPos_;
    Vec3 at = Owner().Position();
    for (std::size_t i = 0; i < Curves.size(); ++i) {
        const Curve& curve = Curves[i];
        if (curve.keys.empty()) continue;
        const float value = ValueAt(curve.keys, curve.ease, m_Time_);
        if (const auto handler = handlers_.find(i); handler != handlers_.end()) {
            handler->second(value);
            continue;
        }
        switch (curve.usage) {
            case CurveUsage::x:
                at.x = Mix(m_OrgPos_.x, goal.x, value);
                break;
            case CurveUsage::y:
                // No mix, but a height over the goal: with the goal at 3 a value of 2 gives 5, so
                // the curve must end at 0 to land there.
                at.y = goal.y + value;
                break;
            case CurveUsage::y1:
                at.y = Mix(m_OrgPos_.y, goal.y, value);
                break;
            case CurveUsage::z:
                at.z = Mix(m_OrgPos_.z, goal.z, value);
                break;
            case CurveUsage::scale:
                Owner().SetScale(value);
        }
    }
    Owner().SetPosition(at);
}
