#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"

// The hand that points at what the player is to tap.
class GuideArrow : public Component {
public:
    FIELDS(GuideArrow)

    // Taps at a point of the screen, from so far away. Going from left to right it is the other hand.
    void PointTo(Vec2 screen, Vec2 offset, bool leftToRight);
    void Rotate(float degrees) { Owner().SetTurn(degrees); }
    // Shows a drag by so many units, again and again.
    void Drag(Vec2 by);

    void Hidden() override { tweener_.Kill(); }

private:
    Tween tweener_;
};
