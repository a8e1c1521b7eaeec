#pragma once

#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

// Shows a sprite on the stage, at its own size around the object's place, and can be touched within an
// outline.
class SpriteRenderer : public Graphic {
public:
    SpriteName sprite;
    Vec2 size;  // Other than the sprite's own; 0 keeps that.
    bool flipX = false, flipY = false;
    std::vector<Vec2> outline;  // A polygon in units, for touches; empty: the sprite's rectangle.
    FIELDS(SpriteRenderer, sprite, colour, order, size, flipX, flipY, outline, catchesTouch)

    void Shown() override { finder_.Expect(sprite); }
    void Paint(Painter& painter) override;
    Rect Bounds() const override;
    bool Covers(Vec2 point) const override;

private:
    const Sprite* Picture() const { return finder_.Find(sprite); }

    mutable SpriteFinder finder_;
};
