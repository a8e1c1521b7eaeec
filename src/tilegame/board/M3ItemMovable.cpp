#include "tilegame/board/M3ItemMovable.h"

#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "tilegame/board/rules/M3Item.h"

// This near counts as there: places are rounded, and a last hair often stays.
static constexpr float Near = 0.1f;

void M3ItemMovable::SetPos(Vec3 position) { Owner().SetPosition(position); }

void M3ItemMovable::SetSpeed(float speed, float alignSpeed) {
    m_Speed_ = speed;
    m_AlignSpeed_ = alignSpeed;
}

void M3ItemMovable::MoveTo(Vec3 target, std::function<void()> arrived) {
    m_TargetPos_ = target;
    if (!arrived_) arrived_ = std::move(arrived);
    if (isMoving_ || !Owner().IsActive()) return;
    isMoving_ = true;
    Start(IEMoveTo());
}

Routine M3ItemMovable::IEMoveTo() {
    while (!IsThere()) {
        const Vec3 way = m_TargetPos_ - Owner().Position();
        const float step = Speed() * Clock::FrameTime();
        SetPos(step < way.Length() ? Owner().Position() + way * (step / way.Length()) : m_TargetPos_);
        Stepped();
        co_await NextFrame();
    }
    SetPos(m_TargetPos_);
    Stepped();
    isMoving_ = false;  // What follows may send it on its next way.
    if (const auto arrived = std::exchange(arrived_, nullptr)) arrived();
}

bool M3ItemMovable::IsThere() const { return (m_TargetPos_ - Owner().Position()).Length() < Near; }

float M3ItemMovable::Speed() const {
    return m_Owner && m_Owner->state == M3ItemState::Dropping ? m_Speed_ : m_AlignSpeed_;
}

// An object may be hidden in the middle of a way, and shown again as something else.
void M3ItemMovable::Hidden() {
    isMoving_ = false;
    arrived_ = nullptr;
}
