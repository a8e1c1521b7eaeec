#pragma once

#include "engine/draw/Painter.h"

class Drawing;

// Paints one camera's picture.
class ScreenPainter final : public Painter {
public:
    // `toPixels` leads from the world to the picture, whose y points down.
    ScreenPainter(Drawing& drawing, const Placement& toPixels, Vec2 size);

    // Covers the whole picture.
    void Fill(const Colour& colour);
    // What follows is drawn in this object's units, and this much of it shows. `canvas` is the place of the
    // canvas that it stands on, or none.
    void Enter(const Placement& object, const Placement* canvas, float alpha);

    void DrawTriangles(const std::shared_ptr<Texture>& texture, std::span<const PaintVertex> vertices,
                       std::span<const int> indices) override;
    bool Sees(const Rect& where) const override;
    float PixelsPerUnit() const override { return pixelsPerUnit_; }
    float RestingPixelsPerUnit() const override { return restingPixelsPerUnit_; }
    Vec2 OnWholePixel(Vec2 point) const override;

private:
    Drawing& drawing_;
    Placement toPixels_, place_;
    Vec2 size_;
    float alpha_ = 1, pixelsPerUnit_ = 1, restingPixelsPerUnit_ = 1;
};
