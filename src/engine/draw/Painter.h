#pragma once

#include <memory>
#include <span>

#include "engine/draw/Sprite.h"
#include "engine/objects/Geometry.h"

struct PaintVertex {
    Vec2 at;       // In the object's own units.
    Vec2 texture;  // In the texture's pixels.
    Colour colour;
};

// What a graphic draws with. It collects textured triangles and hands them to the screen in as few pieces as
// the textures allow.
class Painter {
public:
    virtual ~Painter() = default;

    // Draws the sprite into a rectangle of the object's own space, trimmed edges included.
    void Draw(const Sprite& sprite, const Rect& where, const Colour& colour);
    // Draws the sprite with its corners and edges unstretched.
    void DrawSliced(const Sprite& sprite, const Rect& where, const Colour& colour, float cornerScale = 1);
    // Any triangles; three indices each. Without a texture they are plainly coloured.
    virtual void DrawTriangles(const std::shared_ptr<Texture>& texture, std::span<const PaintVertex> vertices,
                               std::span<const int> indices) = 0;

    // Whether any of this rectangle can end up in the picture; for those who would have to prepare it first.
    virtual bool Sees(const Rect& where) const = 0;
    // How many pixels of the picture a unit of the object takes, for those who draw letters sharply.
    virtual float PixelsPerUnit() const = 0;
    // As many pixels as a unit takes once the object's canvas shows it unscaled: while a window grows into
    // view, its texts are drawn for the size at which they will be read.
    virtual float RestingPixelsPerUnit() const = 0;
    // The nearest place that falls on a whole pixel, unless the object is turned.
    virtual Vec2 OnWholePixel(Vec2 point) const = 0;
};
