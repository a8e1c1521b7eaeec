/*
 * Draws a sprite centred on its object and tells where it can be touched. `Bounds` gives the
 * rectangle that `Paint` mirrors and that `Covers` uses when there is no outline.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/Painter.h"

namespace {

REGISTER_COMPONENT(SpriteRenderer);

// Counts the edges to the right of the point: an odd number means inside.
bool IsInside(const std::vector<Vec2>& polygon, Vec2 p) {
    bool inside = false;
    for (std::size_t i = 0, before = polygon.size() - 1; i < polygon.size(); before = i++) {
        const Vec2 a = polygon[i], b = polygon[before];
        // The first test also rules out level edges, by which the division would fail.
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}

}  // namespace

Rect SpriteRenderer::Bounds() const {
    const Sprite* picture = Picture();
    // 200 canvas units are 2 world units.
    const Vec2 shown = size != Vec2{} ? size : picture ? picture->size / 100 : Vec2{};
    return {-shown.x / 2, -shown.y / 2, shown.x, shown.y};
}

void SpriteRenderer::Paint(Painter& painter) {
    const Sprite* picture = Picture();
    if (!picture) return;
    Rect where = Bounds();
    // From -1 with width 2 to 1 with width -2: the same place, mirrored.
    if (flipX) where = {where.Right(), where.y, -where.width, where.height};
    if (flipY) where = {where.x, where.Top(), where.width, -where.height};
    painter.Draw(*picture, where, colour);
}

bool SpriteRenderer::Covers(Vec2 point) const {
    if (outline.empty()) return Bounds().Contains(point);
    // The outline belongs to the unflipped sprite, so the point is mirrored instead.
    return IsInside(outline, {flipX ? -point.x : point.x, flipY ? -point.y : point.y});
}
