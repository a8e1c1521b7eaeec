#pragma once

#include <vector>

#include <SDL_render.h>

#include "engine/draw/Painter.h"

// Paints one camera's picture. Triangles of one texture that follow each other go to the screen in one call.
class ScreenPainter final : public Painter {
public:
    // `toPixels` leads from the world to the picture, whose y points down.
    ScreenPainter(SDL_Renderer* renderer, const Placement& toPixels, Vec2 size);
    ~ScreenPainter() override { Flush(); }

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
    void Flush();

    SDL_Renderer* renderer_;
    Placement toPixels_, place_;
    Vec2 size_;
    float alpha_ = 1, pixelsPerUnit_ = 1, restingPixelsPerUnit_ = 1;
    std::shared_ptr<Texture> texture_;
    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;
};
