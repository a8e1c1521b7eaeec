#pragma once

#include <functional>

#include "engine/ui/Touch.h"

struct M3Item;

// Whatever moves between the board and the seats. It heads straight for its goal, which may change on the
// way, and tells once when it is there. Distances count depth, and the seats lie far in front of the board:
// so every flight takes about the same time, wherever it begins.
class M3ItemMovable : public PointerListener {
public:
    void SetPos(Vec3 position);
    // Takes its first step now. The way that is under way keeps its own `arrived`, if it has one.
    void MoveTo(Vec3 target, std::function<void()> arrived = {});
    bool IsMoving() const { return isMoving_; }

    // In units a second: in the air, and along the row.
    void SetSpeed(float speed, float alignSpeed);

    // What it shows, or none.
    M3Item* Item() const { return m_Owner; }

    void Hidden() override;

    // ---- Spare: the game does without these ----

    // Half as fast again: 0.5.
    void SpeedChange(float ratio) { SetSpeed(m_Speed_ * (1 + ratio), m_AlignSpeed_ * (1 + ratio)); }

protected:
    // It has made a step; for what hangs on it.
    virtual void Stepped() {}
    Vec3 Target() const { return m_TargetPos_; }
    bool IsThere() const;

    M3Item* m_Owner = nullptr;

private:
    Routine IEMoveTo();
    float Speed() const;

    float m_Speed_ = 0, m_AlignSpeed_ = 0;
    Vec3 m_TargetPos_;
    std::function<void()> arrived_;
    bool isMoving_ = false;
};
