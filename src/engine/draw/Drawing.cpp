#include "engine/draw/Drawing.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/draw/Picture.h"

namespace {

// Without OpenGL, SDL draws triangles itself, and for that multiplies four times their area by the place in
// the texture as a plain int. What is too large for it would be read from somewhere beside the texture, so it
// is cut into pieces. Upright rectangles are drawn in another way, and stay whole.
class Pieces {
public:
    Pieces(std::span<const SDL_Vertex> vertices, std::span<const int> indices, const Texture* texture)
        : vertices_(vertices.begin(), vertices.end()),
          width_(texture ? float(texture->Width()) : 1),
          height_(texture ? float(texture->Height()) : 1) {
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            if (i + 5 < indices.size() && IsUpright(&indices[i])) {
                AddRectangle(indices[i], indices[i + 1], indices[i + 2], indices[i + 4]);
                i += 3;
            } else {
                Add(indices[i], indices[i + 1], indices[i + 2]);
            }
        }
    }

    void Draw(SDL_Renderer* renderer, SDL_Texture* texture) const {
        SDL_RenderGeometry(renderer, texture, vertices_.data(), int(vertices_.size()), indices_.data(),
                           int(indices_.size()));
    }

private:
    // Whether two triangles make an upright rectangle of one colour.
    bool IsUpright(const int* corners) const {
        if (corners[3] != corners[2] || corners[5] != corners[0]) return false;
        const SDL_Vertex &a = vertices_[corners[0]], &b = vertices_[corners[1]], &c = vertices_[corners[2]],
                         &d = vertices_[corners[4]];
        const auto isLike = [&a](const SDL_Vertex& other) {
            return std::memcmp(&a.color, &other.color, sizeof a.color) == 0;
        };
        return a.position.y == b.position.y && b.position.x == c.position.x && c.position.y == d.position.y &&
               d.position.x == a.position.x && isLike(b) && isLike(c) && isLike(d);
    }

    // SDL knows it by the two triangles, if the side that they share falls from the left to the right. It
    // would cut off parts of pixels, and leave gaps between neighbours.
    void AddRectangle(int a, int b, int c, int d) {
        for (const int corner : {a, b, c, d}) {
            SDL_FPoint& at = vertices_[corner].position;
            at = {std::round(at.x), std::round(at.y)};
        }
        const SDL_FPoint &from = vertices_[a].position, &to = vertices_[c].position;
        if ((from.x < to.x) == (from.y < to.y))
            indices_.insert(indices_.end(), {a, b, c, c, d, a});
        else
            indices_.insert(indices_.end(), {b, c, d, d, a, b});
    }

    float Distance(int from, int to) const {
        const SDL_FPoint &a = vertices_[from].position, &b = vertices_[to].position;
        return std::hypot(a.x - b.x, a.y - b.y);
    }

    // It is cut at its longest side: the triangle on the other side is cut there, too.
    void Add(int a, int b, int c) {
        constexpr float largest = 5e8f;
        const SDL_FPoint &from = vertices_[a].position, &to = vertices_[b].position,
                         &other = vertices_[c].position;
        const float area =
            std::abs((to.x - from.x) * (other.y - from.y) - (to.y - from.y) * (other.x - from.x));
        if (!(area * std::max(width_, height_) >= largest)) {
            for (const int corner : {a, b, c}) AddCorner(corner);
            return;
        }
        const float ab = Distance(a, b), bc = Distance(b, c), ca = Distance(c, a);
        if (bc > ab && bc >= ca) return Add(b, c, a);
        if (ca > ab) return Add(c, a, b);
        const int middle = int(vertices_.size());
        vertices_.push_back(Between(vertices_[a], vertices_[b]));
        Add(a, middle, c);
        Add(middle, b, c);
    }

    // A pixel that lies just on a corner takes what is there in the texture, and that mustn't be its end.
    void AddCorner(int corner) {
        SDL_FPoint& at = vertices_[corner].tex_coord;
        at = {std::min(at.x, 1 - 0.5f / width_), std::min(at.y, 1 - 0.5f / height_)};
        indices_.push_back(corner);
    }

    static SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b) {
        const auto point = [](SDL_FPoint a, SDL_FPoint b) {
            return SDL_FPoint{(a.x + b.x) / 2, (a.y + b.y) / 2};
        };
        const auto byte = [](int a, int b) { return Uint8((a + b) / 2); };
        return {point(a.position, b.position),
                {byte(a.color.r, b.color.r), byte(a.color.g, b.color.g), byte(a.color.b, b.color.b),
                 byte(a.color.a, b.color.a)},
                point(a.tex_coord, b.tex_coord)};
    }

    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;
    const float width_, height_;  // Of the texture.
};

// Whether SDL draws everything itself, without OpenGL.
bool IsSoftware(SDL_Renderer* renderer) {
    SDL_RendererInfo info{};
    return SDL_GetRendererInfo(renderer, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}

}  // namespace

void Drawing::Add(const std::shared_ptr<Texture>& texture, std::size_t first, std::span<const int> indices) {
    if (parts_.empty() || parts_.back().texture != texture)
        parts_.push_back({texture, first, indices_.size()});
    const int offset = int(first - parts_.back().vertex);
    for (const int index : indices) indices_.push_back(offset + index);
}

void Drawing::Clear() {
    parts_.clear();
    vertices.clear();
    indices_.clear();
}

void Drawing::Draw(SDL_Renderer* renderer) const {
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
    const bool isSoftware = IsSoftware(renderer);
    for (std::size_t i = 0; i < parts_.size(); ++i) {
        const Part &part = parts_[i],
                   end = i + 1 < parts_.size() ? parts_[i + 1] : Part{{}, vertices.size(), indices_.size()};
        const std::span corners(&vertices[part.vertex], end.vertex - part.vertex);
        const std::span indices(&indices_[part.index], end.index - part.index);
        SDL_Texture* texture = part.texture ? static_cast<Picture&>(*part.texture).OnScreen() : nullptr;
        if (part.texture && !texture) continue;  // It couldn't be decoded, and leaves its place empty.
        if (isSoftware)
            Pieces(corners, indices, part.texture.get()).Draw(renderer, texture);
        else
            SDL_RenderGeometry(renderer, texture, corners.data(), int(corners.size()), indices.data(),
                               int(indices.size()));
    }
}

bool Drawing::operator==(const Drawing& other) const {
    const std::size_t size = vertices.size() * sizeof(SDL_Vertex);
    return parts_ == other.parts_ && indices_ == other.indices_ && vertices.size() == other.vertices.size() &&
           (size == 0 || std::memcmp(vertices.data(), other.vertices.data(), size) == 0);
}
