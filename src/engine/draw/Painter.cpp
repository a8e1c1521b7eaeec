/*
 * Turns a sprite and a target rectangle into a small grid of textured triangles. `Draw` and
 * `DrawSliced` both describe the grid as columns and rows of `Line`, pairing a place in the
 * object's units with a pixel of the texture, and `DrawCells` passes the result to the virtual
 * `DrawTriangles`. Places count upwards while texture rows count downwards, so rows start at the
 * rectangle's top with the smallest texture y. The two differ in how they treat the outer lines:
 * `Draw` leaves them to `MoveEdges`, `DrawSliced` moves them itself.
 */
#include "engine/draw/Painter.h"

#include <algorithm>

#include "engine/draw/Texture.h"

namespace {

// One line across a sprite: where it is drawn, and which pixel of the texture lies there.
struct Line {
    float at, texture;
};

// The outer lines of a sprite lie a pixel further out, in its empty margin, so that its edges are smooth. A
// sprite that is stretched so much that the pixel would show ends within its outermost pixels instead.
void MoveEdges(Line& first, Line& last, float margin, float pixelsPerUnit, float textureSize) {
    const float texels = last.texture - first.texture;
    // Negative for rows, whose places fall as the texture y grows. Subtracting it from the first
    // line and adding it to the last therefore moves both outwards on either axis; only the
    // comparison below needs its absolute value.
    const float unitsPerTexel = texels > 0 ? (last.at - first.at) / texels : 0;
    // With 10 texels across 20 units, a texel takes 2 units. At 1 pixel a unit that is 2 pixels,
    // and the edges move out; at 1.5 it is 3, and they are inset.
    if (margin >= 1 && std::abs(unitsPerTexel) * pixelsPerUnit <= 2) {
        first = {first.at - unitsPerTexel, first.texture - 1};
        last = {last.at + unitsPerTexel, last.texture + 1};
        return;
    }
    // Half a texel at most, and never past the middle, so that the lines of a very narrow part
    // don't cross. A side on the texture's own border stays, having no neighbouring pixels to keep
    // out.
    const float inset = std::min(0.5f, texels / 2);
    if (first.texture > 0) first.texture += inset;
    if (last.texture < textureSize) last.texture -= inset;
}

// Draws the cells between these lines, from left to right and from top to bottom.
void DrawCells(Painter& painter, const Sprite& sprite, std::span<const Line> columns,
               std::span<const Line> rows, const Colour& colour) {
    // Room for four lines each way: 16 corners, and 9 cells of 6 indices. More lines would overrun
    // both arrays.
    PaintVertex vertices[16];
    int indices[54];
    int count = 0;
    const int width = int(columns.size());
    for (int y = 0; y < int(rows.size()); ++y) {
        for (int x = 0; x < width; ++x) {
            const int corner = y * width + x;
            // Stored even when the cell is skipped below, since later cells refer to corners by
            // their position in the grid.
            vertices[corner] = {{columns[x].at, rows[y].at}, {columns[x].texture, rows[y].texture}, colour};
            if (x == 0 || y == 0 || columns[x].at == columns[x - 1].at || rows[y].at == rows[y - 1].at)
                continue;
            for (int index :
                 {corner - width - 1, corner - width, corner, corner, corner - 1, corner - width - 1})
                indices[count++] = index;
        }
    }
    painter.DrawTriangles(sprite.texture, std::span(vertices, columns.size() * rows.size()),
                          std::span(indices, std::size_t(count)));
}

}  // namespace

void Painter::Draw(const Sprite& sprite, const Rect& where, const Colour& colour) {
    if (!sprite.texture || colour.a <= 0) return;
    Rect kept = where;
    if (sprite.trimSize.x > 0 && sprite.size.x > 0 && sprite.size.y > 0) {
        const float x = where.width / sprite.size.x, y = where.height / sprite.size.y;
        // The trim is measured from the sprite's upper left corner. A sprite of 100 by 100 with
        // trimStart 10, 20 and trimSize 50, 30, drawn into 200 by 200 at 0, 0, keeps x 20 to 120
        // and y 100 to 160.
        kept = {where.x + sprite.trimStart.x * x, where.Top() - (sprite.trimStart.y + sprite.trimSize.y) * y,
                sprite.trimSize.x * x, sprite.trimSize.y * y};
    }
    const Rect& part = sprite.part;
    Line columns[] = {{kept.x, part.x}, {kept.Right(), part.Right()}};
    Line rows[] = {{kept.Top(), part.y}, {kept.y, part.Top()}};
    const float pixels = PixelsPerUnit();
    MoveEdges(columns[0], columns[1], sprite.margin, pixels, float(sprite.texture->Width()));
    MoveEdges(rows[0], rows[1], sprite.margin, pixels, float(sprite.texture->Height()));
    DrawCells(*this, sprite, columns, rows, colour);
}

void Painter::DrawSliced(const Sprite& sprite, const Rect& where, const Colour& colour, float cornerScale) {
    if (!sprite.texture || colour.a <= 0 || sprite.size.x <= 0 || sprite.size.y <= 0) return;
    const Rect& part = sprite.part;
    const Vec2 texels{part.width / sprite.size.x, part.height / sprite.size.y};
    // Corners that don't fit beside each other shrink and keep their shape.
    const auto fit = [](float borders, float room) { return borders > room ? room / borders : 1; };
    // One scale serves both axes, so the tighter one decides. Borders of 20 and 20 in a width of
    // 30 give 0.75: corners 15 wide, and a middle column without width that `DrawCells` leaves
    // out.
    const float corners = std::min({cornerScale, fit(sprite.left + sprite.right, where.width),
                                    fit(sprite.top + sprite.bottom, where.height)});
    Line columns[] = {{where.x, part.x},
                      {where.x + sprite.left * corners, part.x + sprite.left * texels.x},
                      {where.Right() - sprite.right * corners, part.Right() - sprite.right * texels.x},
                      {where.Right(), part.Right()}};
    Line rows[] = {{where.Top(), part.y},
                   {where.Top() - sprite.top * corners, part.y + sprite.top * texels.y},
                   {where.y + sprite.bottom * corners, part.Top() - sprite.bottom * texels.y},
                   {where.y, part.Top()}};
    if (sprite.margin >= 1) {
        // The size of one texel at the scale of the corners, so the added pixel continues them
        // unstretched.
        const Vec2 out{corners / texels.x, corners / texels.y};
        // Without a border on a side its two lines coincide and make no cell; moving the outer one
        // would open a strip there.
        if (sprite.left > 0) columns[0] = {columns[0].at - out.x, part.x - 1};
        if (sprite.right > 0) columns[3] = {columns[3].at + out.x, part.Right() + 1};
        if (sprite.top > 0) rows[0] = {rows[0].at + out.y, part.y - 1};
        if (sprite.bottom > 0) rows[3] = {rows[3].at - out.y, part.Top() + 1};
    }
    DrawCells(*this, sprite, columns, rows, colour);
}
