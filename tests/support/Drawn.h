/*
 * Paints the image into a painter that keeps only the texture and one point of it, then asks
 * whether that point lies in the sprite's part of the same texture. If the image draws nothing,
 * the page stays null and the answer is no.
 */
#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/Image.h"

// Whether an image draws this sprite, whoever has chosen it.
inline bool Draws(Image* image, const Sprite* sprite) {
    struct : Painter {
        std::shared_ptr<Texture> page;
        Vec2 middle;

        void DrawTriangles(const std::shared_ptr<Texture>& texture, std::span<const PaintVertex> corners,
                           std::span<const int>) override {
            page = texture;
            // Halfway between 0.2 and 0.4 is 0.3: a point inside, not on an edge that a neighbour
            // on the page may share.
            middle = (corners.front().texture + corners.back().texture) / 2;
        }
        bool Sees(const Rect&) const override { return true; }
        float PixelsPerUnit() const override { return 1; }
        float RestingPixelsPerUnit() const override { return 1; }
        Vec2 OnWholePixel(Vec2 point) const override { return point; }
    } eye;
    image->Paint(eye);
    return eye.page && eye.page == sprite->texture && sprite->part.Contains(eye.middle);
}
