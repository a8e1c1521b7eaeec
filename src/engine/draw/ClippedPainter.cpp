/*
 * Cuts triangles down to a convex region before another painter gets them. Within turns a
 * polygon's corners into half planes, and DrawTriangles applies these one by one to each triangle.
 * The half planes must be in the same coordinates as the vertices, since nothing is converted
 * here.
 */
#include "engine/draw/ClippedPainter.h"

#include <algorithm>

namespace {

PaintVertex Mix(const PaintVertex& from, const PaintVertex& to, float share) {
    return {Mix(from.at, to.at, share), Mix(from.texture, to.texture, share),
            Mix(from.colour, to.colour, share)};
}

// What is left of a convex polygon on one side of a line.
void Cut(std::vector<PaintVertex>& polygon, const HalfPlane& kept) {
    // Corners on the line count as inside. An edge is mixed only where the signs differ, so the
    // divisor can't be 0: distances of 3 and -1 give a share of 0.75.
    std::vector<PaintVertex> left;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const PaintVertex& from = polygon[i];
        const PaintVertex& to = polygon[(i + 1) % polygon.size()];
        const float before = kept.Inside(from.at), after = kept.Inside(to.at);
        if (before >= 0) left.push_back(from);
        if ((before >= 0) != (after >= 0)) left.push_back(Mix(from, to, before / (before - after)));
    }
    polygon = std::move(left);
}

}  // namespace

HalfPlane HalfPlane::LeftOf(Vec2 from, Vec2 to) {
    // The way turned a quarter to the left, in its full length: (0, 0) to (2, 0) gives (0, 2). Cut
    // needs only signs and ratios.
    const Vec2 normal{from.y - to.y, to.x - from.x};
    return {normal, normal.x * from.x + normal.y * from.y};
}

std::vector<HalfPlane> ClippedPainter::Within(const std::vector<Vec2>& corners) {
    std::vector<HalfPlane> sides;
    float area = 0;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vec2 from = corners[i], to = corners[(i + 1) % corners.size()];
        area += from.x * to.y - to.x * from.y;
        sides.push_back(HalfPlane::LeftOf(from, to));
    }
    // The sum is twice the signed area. Below 0 the corners run clockwise and the left sides face
    // outwards, so each is turned round.
    if (area < 0)
        for (HalfPlane& side : sides) side = {side.normal * -1, -side.least};
    return sides;
}

void ClippedPainter::DrawTriangles(const std::shared_ptr<Texture>& texture,
                                   std::span<const PaintVertex> vertices, std::span<const int> indices) {
    const auto isWhole = [&](const HalfPlane& side) {
        return std::ranges::all_of(vertices, [&](const PaintVertex& v) { return side.Inside(v.at) >= 0; });
    };
    if (std::ranges::all_of(kept_, isWhole)) return inner_.DrawTriangles(texture, vertices, indices);

    std::vector<PaintVertex> left;
    std::vector<int> order;
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        std::vector<PaintVertex> polygon{vertices[indices[i]], vertices[indices[i + 1]],
                                         vertices[indices[i + 2]]};
        for (const HalfPlane& side : kept_) Cut(polygon, side);
        const int first = int(left.size());
        // What is left is convex, so a fan from its first corner fills it: four corners give 0 1 2
        // and 0 2 3.
        for (int corner = 2; corner < int(polygon.size()); ++corner)
            order.insert(order.end(), {first, first + corner - 1, first + corner});
        left.insert(left.end(), polygon.begin(), polygon.end());
    }
    if (!order.empty()) inner_.DrawTriangles(texture, left, order);
}

bool ClippedPainter::Sees(const Rect& where) const {
    const Vec2 corners[] = {
        {where.x, where.y}, {where.Right(), where.y}, {where.Right(), where.Top()}, {where.x, where.Top()}};
    // A no is certain, as all corners then lie beyond one line. A yes may be wrong near a corner
    // of the region.
    const auto touches = [&](const HalfPlane& side) {
        return std::ranges::any_of(corners, [&](Vec2 corner) { return side.Inside(corner) >= 0; });
    };
    return std::ranges::all_of(kept_, touches) && inner_.Sees(where);
}
