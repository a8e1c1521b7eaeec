/*
 * Lends out render textures and keeps returned ones by width, height and depth for the next
 * Create. A texture is in the set while on loan and in the map while it waits; Destroy moves it
 * from one to the other.
 */
#include "util/spare/RenderTextureFactory.h"

#include <algorithm>

#include "engine/draw/Camera.h"

namespace {

// Pictures that wait for each size; more are freed.
constexpr std::size_t maxCountAKey = 2;

}  // namespace

void RenderTexture::Take(const Camera& camera) {
    // A level of 0 still draws at the plain size; level 2 turns 800 x 600 into 1600 x 1200.
    const int scale = std::max(1, antiAliasing);
    picture = camera.Snapshot(width * scale, height * scale);
}

std::shared_ptr<RenderTexture> RenderTextureFactory::Create(const std::string& name, int width, int height,
                                                            int depth) {
    auto& waiting = _unusedRenderTexture_[{width, height, depth}];
    std::shared_ptr<RenderTexture> texture;
    if (waiting.empty()) {
        texture = std::make_shared<RenderTexture>(RenderTexture{name, width, height, depth, antiAliasing_});
    } else {
        texture = std::move(waiting.back());
        waiting.pop_back();
        // A reused texture keeps its last picture until the next Take.
        texture->name = name;
    }
    _usingRenderTexture_.insert(texture);
    return texture;
}

void RenderTextureFactory::Destroy(const std::shared_ptr<RenderTexture>& texture) {
    // A texture that is not on loan is ignored, so returning it twice can't make it wait twice.
    if (_usingRenderTexture_.erase(texture) == 0) return;
    auto& waiting = _unusedRenderTexture_[{texture->width, texture->height, texture->depth}];
    if (waiting.size() < maxCountAKey) waiting.push_back(texture);
}

void RenderTextureFactory::SetAntiAliasing(int level) {
    antiAliasing_ = level;
    // Pictures already drawn stay; the level counts from the next Take.
    for (const auto& texture : _usingRenderTexture_) texture->antiAliasing = level;
    for (const auto& [size, waiting] : _unusedRenderTexture_)
        for (const auto& texture : waiting) texture->antiAliasing = level;
}

void RenderTextureFactory::Release() {
    _usingRenderTexture_.clear();
    ClearUnUsed();
}
