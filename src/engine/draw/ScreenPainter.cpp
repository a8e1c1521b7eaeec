/*
 * Turns what is painted in an object's units into coloured vertices in the picture's pixels and
 * collects them in a `Drawing`. `Enter` sets the place, the alpha and the scales that the painting
 * and measuring methods use until the next `Enter`, so it comes before an object's painting.
 * `Fill` uses none of these: its corners are already pixels.
 */
#include "engine/draw/ScreenPainter.h"

#include <algorithm>

#include "engine/draw/Drawing.h"
#include "engine/draw/Texture.h"

namespace {

// Adding a half rounds to the nearest: 0.5 becomes 128, and 1.2 is cut to 255.
Uint8 Byte(float share) { return Uint8(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

// The root of how much an area grows: scales of 2 and 8 give 4. Turning doesn't change it, and
// `abs` allows for mirroring, as where y is made to point down.
float ScaleOf(const Placement& place) {
    return std::sqrt(std::abs(place.xx * place.yy - place.xy * place.yx));
}

}  // namespace

ScreenPainter::ScreenPainter(Drawing& drawing, const Placement& toPixels, Vec2 size)
    : drawing_(drawing), toPixels_(toPixels), place_(toPixels), size_(size) {}

void ScreenPainter::Fill(const Colour& colour) {
    const std::size_t first = drawing_.vertices.size();
    const SDL_Color bytes{Byte(colour.r), Byte(colour.g), Byte(colour.b), Byte(colour.a)};
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{size_.x, 0}, size_, Vec2{0, size_.y}})
        drawing_.vertices.push_back({{corner.x, corner.y}, bytes, {}});
    // Two triangles that share the diagonal from corner 0 to corner 2, counted from `first`.
    constexpr int corners[] = {0, 1, 2, 2, 3, 0};
    drawing_.Add(nullptr, first, corners);
}

void ScreenPainter::Enter(const Placement& object, const Placement* canvas, float alpha) {
    place_ = toPixels_ * object;
    alpha_ = alpha;
    pixelsPerUnit_ = ScaleOf(place_);
    // On a canvas the object's own scale is left out: with 2 pixels a world unit and a canvas
    // scaled by 0.5 this stays 1, however much the object grows.
    restingPixelsPerUnit_ = canvas ? ScaleOf(toPixels_) * ScaleOf(*canvas) : pixelsPerUnit_;
}

Vec2 ScreenPainter::OnWholePixel(Vec2 point) const {
    // A turned or slanted object has no edges along the pixels, and one of no size has no way back
    // from them. Otherwise, at 2 pixels a unit from 0, x = 1.3 lies at 2.6, is rounded to 3 and
    // comes back as 1.5.
    if (place_.xy != 0 || place_.yx != 0 || pixelsPerUnit_ <= 0) return point;
    const Vec3 pixel = place_.Apply(point);
    return place_.ApplyInverse({std::round(pixel.x), std::round(pixel.y), pixel.z}).XY();
}

bool ScreenPainter::Sees(const Rect& where) const {
    // The size of the upright box around the turned rectangle: 4 by 2, turned a quarter, gives 2
    // by 4.
    const float width = std::abs(place_.xx) * where.width + std::abs(place_.yx) * where.height;
    const float height = std::abs(place_.xy) * where.width + std::abs(place_.yy) * where.height;
    const Vec2 center = place_.Apply(where.Center()).XY();
    return std::abs(center.x - size_.x / 2) <= (width + size_.x) / 2 &&
           std::abs(center.y - size_.y / 2) <= (height + size_.y) / 2;
}

void ScreenPainter::DrawTriangles(const std::shared_ptr<Texture>& texture,
                                  std::span<const PaintVertex> vertices, std::span<const int> indices) {
    auto& corners = drawing_.vertices;
    const std::size_t first = corners.size();
    // From the texture's pixels to shares of it: 64 in a texture 256 wide becomes 0.25.
    const Vec2 scale = texture ? Vec2{1.0f / texture->Width(), 1.0f / texture->Height()} : Vec2{};
    // They start at the opposite ends, so without vertices `least` stays at `size_` and the test
    // below drops the lot.
    Vec2 least{size_}, most{};
    for (const PaintVertex& vertex : vertices) {
        const Vec2 at{place_.xx * vertex.at.x + place_.yx * vertex.at.y + place_.at.x,
                      place_.xy * vertex.at.x + place_.yy * vertex.at.y + place_.at.y};
        least = {std::min(least.x, at.x), std::min(least.y, at.y)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y)};
        const Colour& colour = vertex.colour;
        corners.push_back({{at.x, at.y},
                           {Byte(colour.r), Byte(colour.g), Byte(colour.b), Byte(colour.a * alpha_)},
                           {vertex.texture.x * scale.x, vertex.texture.y * scale.y}});
    }
    // The vertices are already in the shared list, so those of a shape wholly outside the picture
    // are taken out again.
    if (indices.empty() || least.x >= size_.x || least.y >= size_.y || most.x <= 0 || most.y <= 0)
        corners.resize(first);
    else
        drawing_.Add(texture, first, indices);
}
