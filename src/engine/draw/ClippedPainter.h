#pragma once

#include <vector>

#include "engine/draw/Painter.h"

// One side of a straight line: the points whose share along `normal` is at least `least`.
struct HalfPlane {
    Vec2 normal;
    float least = 0;

    float Inside(Vec2 point) const { return normal.x * point.x + normal.y * point.y - least; }
    // The side on the left of the way from one point to another.
    static HalfPlane LeftOf(Vec2 from, Vec2 to);
};

// Draws with another painter, but only what lies within all of these half planes: masks of any turn, and
// pictures that are filled in part.
class ClippedPainter final : public Painter {
public:
    ClippedPainter(Painter& inner, std::vector<HalfPlane> kept) : inner_(inner), kept_(std::move(kept)) {}

    // The half planes of a convex polygon, whichever way round its corners are given.
    static std::vector<HalfPlane> Within(const std::vector<Vec2>& corners);

    void DrawTriangles(const std::shared_ptr<Texture>& texture, std::span<const PaintVertex> vertices,
                       std::span<const int> indices) override;
    bool Sees(const Rect& where) const override;
    float PixelsPerUnit() const override { return inner_.PixelsPerUnit(); }
    float RestingPixelsPerUnit() const override { return inner_.RestingPixelsPerUnit(); }
    Vec2 OnWholePixel(Vec2 point) const override { return inner_.OnWholePixel(point); }

private:
    Painter& inner_;
    std::vector<HalfPlane> kept_;
};
