#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

class Painter;

// Whatever can be seen: sprites, images, texts, effects. Inside one camera the order number comes first
// (that of the nearest canvas, for interfaces), then z, then the place in the tree.
class Graphic : public Component {
public:
    Colour colour;
    int order = 0;
    bool catchesTouch =
        true;  // On a canvas: whether a finger stops here instead of reaching what lies below.

    // Draws it, in its object's own units.
    virtual void Paint(Painter& painter) = 0;
    // Where it can be seen and touched, in its object's own units.
    virtual Rect Bounds() const = 0;
    // Whether this point of its own space is part of it; the bounds, unless it has an outline.
    virtual bool Covers(Vec2 point) const { return Bounds().Contains(point); }
};
