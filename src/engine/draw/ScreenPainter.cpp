#include "engine/draw/ScreenPainter.h"

#include <algorithm>

#include "engine/draw/Picture.h"

namespace {

Uint8 Byte(float share) { return Uint8(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

float ScaleOf(const Placement& place) {
    return std::sqrt(std::abs(place.xx * place.yy - place.xy * place.yx));
}

}  // namespace

ScreenPainter::ScreenPainter(SDL_Renderer* renderer, const Placement& toPixels, Vec2 size)
    : renderer_(renderer), toPixels_(toPixels), place_(toPixels), size_(size) {
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_BLEND);
}

void ScreenPainter::Fill(const Colour& colour) {
    SDL_SetRenderDrawColor(renderer_, Byte(colour.r), Byte(colour.g), Byte(colour.b), Byte(colour.a));
    SDL_RenderFillRect(renderer_, nullptr);
}

void ScreenPainter::Enter(const Placement& object, const Placement* canvas, float alpha) {
    place_ = toPixels_ * object;
    alpha_ = alpha;
    pixelsPerUnit_ = ScaleOf(place_);
    restingPixelsPerUnit_ = canvas ? ScaleOf(toPixels_) * ScaleOf(*canvas) : pixelsPerUnit_;
}

Vec2 ScreenPainter::OnWholePixel(Vec2 point) const {
    if (place_.xy != 0 || place_.yx != 0 || pixelsPerUnit_ <= 0) return point;
    const Vec3 pixel = place_.Apply(point);
    return place_.ApplyInverse({std::round(pixel.x), std::round(pixel.y), pixel.z}).XY();
}

bool ScreenPainter::Sees(const Rect& where) const {
    const float width = std::abs(place_.xx) * where.width + std::abs(place_.yx) * where.height;
    const float height = std::abs(place_.xy) * where.width + std::abs(place_.yy) * where.height;
    const Vec2 center = place_.Apply(where.Center()).XY();
    return std::abs(center.x - size_.x / 2) <= (width + size_.x) / 2 &&
           std::abs(center.y - size_.y / 2) <= (height + size_.y) / 2;
}

void ScreenPainter::DrawTriangles(const std::shared_ptr<Texture>& texture,
                                  std::span<const PaintVertex> vertices, std::span<const int> indices) {
    if (texture != texture_) {
        Flush();
        texture_ = texture;
    }
    const int first = int(vertices_.size());
    const Vec2 scale = texture ? Vec2{1.0f / texture->Width(), 1.0f / texture->Height()} : Vec2{};
    Vec2 least{size_}, most{};
    for (const PaintVertex& vertex : vertices) {
        const Vec2 at{place_.xx * vertex.at.x + place_.yx * vertex.at.y + place_.at.x,
                      place_.xy * vertex.at.x + place_.yy * vertex.at.y + place_.at.y};
        least = {std::min(least.x, at.x), std::min(least.y, at.y)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y)};
        const Colour& colour = vertex.colour;
        vertices_.push_back({{at.x, at.y},
                             {Byte(colour.r), Byte(colour.g), Byte(colour.b), Byte(colour.a * alpha_)},
                             {vertex.texture.x * scale.x, vertex.texture.y * scale.y}});
    }
    if (least.x >= size_.x || least.y >= size_.y || most.x <= 0 || most.y <= 0) {
        vertices_.resize(std::size_t(first));
        return;
    }
    for (int index : indices) indices_.push_back(first + index);
}

void ScreenPainter::Flush() {
    SDL_Texture* texture = nullptr;
    if (texture_) texture = static_cast<Picture&>(*texture_).OnScreen();
    // A picture that couldn't be decoded leaves its place empty.
    if (!indices_.empty() && (texture || !texture_))
        SDL_RenderGeometry(renderer_, texture, vertices_.data(), int(vertices_.size()), indices_.data(),
                           int(indices_.size()));
    vertices_.clear();
    indices_.clear();
}
