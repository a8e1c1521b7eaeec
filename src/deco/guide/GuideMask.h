#pragma once

#include "engine/ui/Touch.h"

class Image;
class Material;

// The dark sheet with a hole at what the player is to tap. It keeps all taps to itself, and tells which of
// them have met the hole. Sizes are in canvas units.
class GuideMask : public PointerListener {
public:
    float smoothDuration = 0.2f;  // How long a round hole takes to shrink to its size.
    FIELDS(GuideMask, smoothDuration)

    Callback<bool> OnTouchMaskEvent;  // A finger came down: in the hole or beside it.

    // Opens a round hole, or one with four corners. Its edge is soft. MoveTo says where it lies.
    void ChangeTarget(float radius, float gradient);
    void ChangeRectTarget(Vec2 halfSize, Vec2 gradient);
    void MoveTo(Vec2 screen);
    // Nothing can be tapped yet.
    void Close();

    // A sheet that can't be seen keeps the taps to itself all the same. The next hole shows it again.
    void SetTransparent(bool isTransparent);

    void Created() override;
    void Frame() override;
    // With the lift of the finger: a board that goes on below must not take the same tap for its own.
    void PointerTapped(const PointerEvent& event) override { OnTouchMaskEvent(IsTouchMask(event.at)); }
    bool Answers(Vec2 screen) const override { return IsTouchMask(screen); }

    // ---- Spare: the game does without these ----

    // A round hole at a point of the canvas, from its middle.
    void ChangeTarget(Vec2 canvas, float radius, float gradient, bool isTransparent);
    // Moves the hole to the middle of this image.
    void ChangeTarget(const Image& image);

private:
    void Open(bool isRound, Vec2 halfSize);
    bool IsTouchMask(Vec2 screen) const;
    Material& Sheet() const;

    bool isRound_ = true;
    Vec2 halfSize_, center_;
    float currentRadius_ = 0, speed_ = 0;
    float darkness_ = 1;  // Of the sheet, as its template has it.
};
