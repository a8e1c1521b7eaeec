/*
 * Paints a rectangle with a colour, a material or a sprite. `Paint` skips what can't be seen, lets
 * a material go first, and then picks the way of drawing by `kind`. Frames are put together from
 * pieces that `Cut` takes out of the sprite, while tiles and partly filled pictures are drawn
 * whole through a `ClippedPainter`, which keeps only what lies within its half planes.
 */
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/ClippedPainter.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(Image);
REGISTER_COMPONENT(RectMask);

void PaintPlain(Painter& painter, const Rect& where, const Colour& colour) {
    const PaintVertex corners[] = {{{where.x, where.y}, {}, colour},
                                   {{where.Right(), where.y}, {}, colour},
                                   {{where.Right(), where.Top()}, {}, colour},
                                   {{where.x, where.Top()}, {}, colour}};
    const int order[] = {0, 1, 2, 2, 3, 0};
    painter.DrawTriangles(nullptr, corners, order);
}

// The largest rectangle of this shape in the middle of another.
Rect Fit(Vec2 shape, const Rect& room) {
    if (shape.x <= 0 || shape.y <= 0) return room;
    // The smaller ratio decides: a shape of 200 by 100 in a room of 100 by 100 becomes 100 by 50,
    // with 25 free above and below.
    const Vec2 size = shape * std::min(room.width / shape.x, room.height / shape.y);
    const Vec2 center = room.Center();
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

void PaintWhole(Painter& painter, const Sprite& sprite, const Rect& where, const Colour& colour) {
    if (sprite.left + sprite.right + sprite.top + sprite.bottom > 0)
        painter.DrawSliced(sprite, where, colour);
    else
        painter.Draw(sprite, where, colour);
}

// A piece of a sprite, by its place in units from the upper left corner.
Sprite Cut(const Sprite& sprite, const Rect& piece) {
    // Texture size per unit: a part 100 wide for a size of 50 gives 2, so a piece at 10 with width
    // 5 starts 20 into the part and is 10 wide.
    const Vec2 texels{sprite.part.width / sprite.size.x, sprite.part.height / sprite.size.y};
    Sprite cut;
    cut.texture = sprite.texture;
    cut.size = piece.Size();
    cut.part = {sprite.part.x + piece.x * texels.x, sprite.part.y + piece.y * texels.y,
                piece.width * texels.x, piece.height * texels.y};
    return cut;
}

// What a clock's hand has passed over since twelve, within its first half turn or its second.
std::vector<HalfPlane> Wedge(Vec2 center, float share, bool clockwise, bool isSecondHalf) {
    const float angle = share * 2 * std::numbers::pi_v<float>;
    const float right = clockwise ? 1 : -1, side = isSecondHalf ? -right : right;
    const Vec2 tip = center + Vec2{std::sin(angle) * right, std::cos(angle)};
    const HalfPlane passed = clockwise ? HalfPlane::LeftOf(center, tip) : HalfPlane::LeftOf(tip, center);
    return {{{side, 0}, side * center.x}, passed};
}

}  // namespace

// A picture set by code goes before the named sprite; setting null brings the named one back.
const Sprite* Image::Picture() const { return own_ ? own_.get() : finder_.Find(sprite); }

void Image::SetTexture(std::shared_ptr<Texture> texture) {
    own_ = texture ? std::make_shared<Sprite>(Sprite::Whole(std::move(texture))) : nullptr;
}

// Copies the sprite, so the caller's own needn't stay.
void Image::SetSprite(const Sprite* found) { own_ = found ? std::make_shared<Sprite>(*found) : nullptr; }

void Image::SetMaterial(const Material* material) { material_ = material; }

void Image::SetNativeSize() {
    const Sprite* picture = Picture();
    if (picture && Owner().Rectangle()) Owner().Rectangle()->SetSize(picture->size);
}

Rect Image::Bounds() const { return Owner().Rectangle() ? Owner().Rectangle()->Area() : Rect{}; }

void Image::Paint(Painter& painter) {
    const Rect where = Bounds();
    if (colour.a <= 0 || !painter.Sees(where)) return;
    // A material that returns false leaves the painting to the code below.
    if (material_ && material_->Paint(painter, where, colour)) return;
    const Sprite* picture = Picture();
    if (!picture) {
        // Only without a sprite's name does the plain colour show; a name that isn't found paints
        // nothing.
        if (sprite.IsEmpty()) PaintPlain(painter, where, colour);
        return;
    }
    switch (kind) {
        case ImageKind::Plain:
            return painter.Draw(*picture, keepsShape ? Fit(picture->size, where) : where, colour);
        case ImageKind::Sliced:
            return PaintWhole(painter, *picture, where, colour);
        case ImageKind::Framed:
            return PaintFrame(painter, *picture, where);
        case ImageKind::Tiled:
            return PaintTiles(painter, *picture, where);
        case ImageKind::Filled:
            return PaintPart(painter, *picture, where);
    }
}

// Paints corners at their own size and repeats the edges between them; the middle stays empty.
// Pieces are measured from the sprite's top, places from the rectangle's bottom, so the piece at 0
// goes to `inner.Top()`.
void Image::PaintFrame(Painter& painter, const Sprite& frame, const Rect& where) const {
    const float left = frame.left, right = frame.right, top = frame.top, bottom = frame.bottom;
    const Vec2 side = frame.size - Vec2{left + right, top + bottom};
    const Vec2 room = where.Size() - Vec2{left + right, top + bottom};
    // Without a stretch between the corners there is nothing to repeat, and corners that don't fit
    // would overlap.
    if (side.x <= 0 || side.y <= 0 || room.x < 0 || room.y < 0) return;
    const auto paint = [&](const Rect& piece, const Rect& to) {
        painter.Draw(Cut(frame, piece), to, colour);
    };

    const float farX = left + side.x, farY = top + side.y;
    const Rect inner{where.x + left, where.y + bottom, room.x, room.y};
    paint({0, 0, left, top}, {where.x, inner.Top(), left, top});
    paint({farX, 0, right, top}, {inner.Right(), inner.Top(), right, top});
    paint({0, farY, left, bottom}, {where.x, where.y, left, bottom});
    paint({farX, farY, right, bottom}, {inner.Right(), where.y, right, bottom});

    // Stretches the pieces a little so that a whole number fits: a room of 230 with sides of 100
    // takes two of 115. At least one keeps the division valid.
    const float width = room.x / std::max(std::round(room.x / side.x), 1.0f);
    // Stopping half a piece early keeps rounding in the sum from adding one piece too many. With
    // no room the width is 0 and the loop doesn't run.
    for (float x = inner.x; x < inner.Right() - width / 2; x += width) {
        paint({left, 0, side.x, top}, {x, inner.Top(), width, top});
        paint({left, farY, side.x, bottom}, {x, where.y, width, bottom});
    }
    const float height = room.y / std::max(std::round(room.y / side.y), 1.0f);
    for (float y = inner.y; y < inner.Top() - height / 2; y += height) {
        paint({0, top, left, side.y}, {where.x, y, left, height});
        paint({farX, top, right, side.y}, {inner.Right(), y, right, height});
    }
}

void Image::PaintTiles(Painter& painter, const Sprite& tile, const Rect& where) const {
    // The sizes are the steps of the loops below, which wouldn't end with 0.
    if (tile.size.x < 1 || tile.size.y < 1) return;
    Sprite seamless = tile;
    seamless.margin = 0;
    // Tiles start in the upper left corner, so they stick out only to the right and below. In a
    // width of 250, tiles of 100 start at 0, 100 and 200, and the last is cut in half.
    ClippedPainter clipped(painter, {{{-1, 0}, -where.Right()}, {{0, 1}, where.y}});
    for (float top = where.Top(); top > where.y; top -= tile.size.y)
        for (float x = where.x; x < where.Right(); x += tile.size.x)
            clipped.Draw(seamless, {x, top - tile.size.y, tile.size.x, tile.size.y}, colour);
}

void Image::PaintPart(Painter& painter, const Sprite& whole, const Rect& where) const {
    // Clips the picture instead of squeezing it, so what shows stays in place as the share grows.
    const auto paint = [&](std::vector<HalfPlane> kept) {
        ClippedPainter clipped(painter, std::move(kept));
        PaintWhole(clipped, whole, where, colour);
    };
    const float share = std::clamp(filled, 0.0f, 1.0f);
    if (share <= 0) return;
    if (share >= 1) return PaintWhole(painter, whole, where, colour);
    switch (from) {
        case FillFrom::Left:
            // A half plane keeps points whose product with the normal reaches the number. From x =
            // 100 with width 200 and share 0.25 that is -x >= -150, so x up to 150.
            return paint({{{-1, 0}, -(where.x + where.width * share)}});
        case FillFrom::Right:
            return paint({{{1, 0}, where.Right() - where.width * share}});
        case FillFrom::Bottom:
            return paint({{{0, -1}, -(where.y + where.height * share)}});
        case FillFrom::Top:
            return paint({{{0, 1}, where.Top() - where.height * share}});
        case FillFrom::Clockwise:
        case FillFrom::AgainstClock: {
            const bool clockwise = from == FillFrom::Clockwise;
            // A share of 0.75 clockwise paints the whole right half here, then the quarter from
            // six to nine o'clock below. The two meet at the vertical without overlapping, so a
            // translucent colour isn't laid on twice.
            paint(Wedge(where.Center(), std::min(share, 0.5f), clockwise, false));
            if (share > 0.5f) paint(Wedge(where.Center(), share, clockwise, true));
        }
    }
}
