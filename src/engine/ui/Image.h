#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

class Material;

enum class ImageKind { Plain, Sliced, Framed, Tiled, Filled };
NAMES(ImageKind, Plain, Sliced, Framed, Tiled, Filled)
enum class FillFrom { Left, Right, Bottom, Top, Clockwise, AgainstClock };
NAMES(FillFrom, Left, Right, Bottom, Top, Clockwise, AgainstClock)

// A picture in the rectangle of its object: stretched, with nine slices, tiled, or filled in part. Framed has
// an empty middle and repeats its sides a whole number of times, as a row of stitches or beads wants it.
// Without a sprite it is a plainly coloured rectangle.
class Image : public Graphic {
public:
    SpriteName sprite;
    ImageKind kind = ImageKind::Plain;
    bool keepsShape = false;  // Plain: fits the rectangle without being stretched.
    float filled = 1;         // Filled: this share of it.
    FillFrom from = FillFrom::Left;
    FIELDS(Image, sprite, kind, colour, keepsShape, filled, from, order, catchesTouch)

    void SetNativeSize();
    // A picture that stands in no atlas, such as a snapshot; it comes before `sprite`.
    void SetTexture(std::shared_ptr<Texture> texture);
    // Shows a sprite that somebody has found already; none ends that.
    void SetSprite(const Sprite* found);
    // A way to draw it that comes before `kind`, if that knows one for it.
    void SetMaterial(const Material* material);

    void Shown() override { finder_.Expect(sprite); }
    void Paint(Painter& painter) override;
    Rect Bounds() const override;

private:
    const Sprite* Picture() const;
    void PaintFrame(Painter& painter, const Sprite& frame, const Rect& where) const;
    void PaintTiles(Painter& painter, const Sprite& tile, const Rect& where) const;
    void PaintPart(Painter& painter, const Sprite& whole, const Rect& where) const;

    Ref<const Material> material_;
    std::shared_ptr<Sprite> own_;
    mutable SpriteFinder finder_;
};

// Cuts everything below its object to the object's rectangle, for the eye and for the finger.
class RectMask : public Component {
public:
    FIELDS(RectMask)
};
