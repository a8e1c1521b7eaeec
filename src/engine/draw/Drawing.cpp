#include "engine/draw/Drawing.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/draw/RendererState.h"
#include "engine/draw/Texture.h"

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

    // A triangle that is too large is cut at its longest side: its neighbour there is cut at the same place.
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

}  // namespace

void Drawing::Add(const std::shared_ptr<Texture>& texture, std::size_t first, std::span<const int> indices) {
    constexpr float far = 1e6f;  // Beyond every screen, and still a whole number.
    float left = far, top = far, right = -far, bottom = -far;
    for (const SDL_Vertex& vertex : std::span(vertices).subspan(first)) {
        const auto [x, y] = vertex.position;
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
    }
    left = std::floor(std::max(left, -far)), top = std::floor(std::max(top, -far));
    const SDL_Rect where{int(left), int(top), int(std::ceil(std::min(right, far)) - left),
                         int(std::ceil(std::min(bottom, far)) - top)};
    strokes_.push_back({texture, first, indices_.size(), where});
    indices_.insert(indices_.end(), indices.begin(), indices.end());
}

void Drawing::Clear() {
    strokes_.clear();
    vertices.clear();
    indices_.clear();
}

std::span<const SDL_Vertex> Drawing::CornersOf(std::size_t stroke) const {
    const std::size_t end = stroke + 1 < strokes_.size() ? strokes_[stroke + 1].vertex : vertices.size();
    return std::span(vertices).subspan(strokes_[stroke].vertex, end - strokes_[stroke].vertex);
}

std::span<const int> Drawing::IndicesOf(std::size_t stroke) const {
    const std::size_t end = stroke + 1 < strokes_.size() ? strokes_[stroke + 1].index : indices_.size();
    return std::span(indices_).subspan(strokes_[stroke].index, end - strokes_[stroke].index);
}

// What follows each other with one texture goes to the screen in one call.
void Drawing::Draw(SDL_Renderer* renderer, const SDL_Rect& area) const {
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
    const bool isSoftware = RendererState::Instance().isSoftware;
    std::vector<int> indices;
    for (std::size_t i = 0; i < strokes_.size();) {
        const auto& [texture, first, index, where] = strokes_[i];
        indices.clear();
        for (; i < strokes_.size() && strokes_[i].texture == texture; ++i) {
            if (!SDL_HasIntersection(&strokes_[i].where, &area)) continue;
            for (const int index : IndicesOf(i)) indices.push_back(int(strokes_[i].vertex - first) + index);
        }
        if (indices.empty()) continue;
        SDL_Texture* onScreen = texture ? texture->OnScreen() : nullptr;
        if (texture && !onScreen) continue;  // The picture couldn't be decoded, and leaves its place empty.
        const std::size_t end = i < strokes_.size() ? strokes_[i].vertex : vertices.size();
        const auto corners = std::span(vertices).subspan(first, end - first);
        if (isSoftware)
            Pieces(corners, indices, texture.get()).Draw(renderer, onScreen);
        else
            SDL_RenderGeometry(renderer, onScreen, corners.data(), int(corners.size()), indices.data(),
                               int(indices.size()));
    }
}

bool Drawing::IsAlike(std::size_t stroke, const Drawing& other, std::size_t others) const {
    const auto corners = CornersOf(stroke), otherCorners = other.CornersOf(others);
    return strokes_[stroke].texture == other.strokes_[others].texture &&
           corners.size_bytes() == otherCorners.size_bytes() &&
           std::memcmp(corners.data(), otherCorners.data(), corners.size_bytes()) == 0 &&
           std::ranges::equal(IndicesOf(stroke), other.IndicesOf(others));
}

Areas Drawing::Changes(const Drawing& before) const {
    constexpr std::size_t furthest = 16;
    const std::size_t end = strokes_.size(), endBefore = before.strokes_.size();
    const auto isAlike = [&](std::size_t now, std::size_t then) {
        return now < end && then < endBefore && IsAlike(now, before, then);
    };
    Areas changes;
    for (std::size_t now = 0, then = 0; now < end || then < endBefore;) {
        if (isAlike(now, then)) {
            ++now, ++then;
            continue;
        }
        // Either it has moved, or something has come or gone: then what follows it is soon found again.
        std::size_t come = 1, gone = 1;
        for (std::size_t ahead = 1; ahead <= furthest && come == gone; ++ahead) {
            if (isAlike(now + ahead, then))
                come = ahead, gone = 0;
            else if (isAlike(now, then + ahead))
                come = 0, gone = ahead;
        }
        for (; come > 0 && now < end; --come) changes.Add(strokes_[now++].where);
        for (; gone > 0 && then < endBefore; --gone) changes.Add(before.strokes_[then++].where);
    }
    return changes;
}
