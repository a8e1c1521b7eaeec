#pragma once

#include <memory>
#include <span>
#include <vector>

#include <SDL_render.h>

#include "engine/draw/Areas.h"

class Texture;

// A whole picture as triangles, from the back to the front. To make one is quick, and to bring it to the
// screen is not: so each is compared with the last one first, and only what has changed is drawn.
class Drawing {
public:
    // A painter puts its vertices here, in pixels, and then adds the triangles that they make.
    std::vector<SDL_Vertex> vertices;
    // Three indices each, counted from the vertex `first`. Without a texture they are plainly coloured.
    void Add(const std::shared_ptr<Texture>& texture, std::size_t first, std::span<const int> indices);
    void Clear();

    // Draws whatever reaches into an area.
    void Draw(SDL_Renderer* renderer, const SDL_Rect& area) const;
    // Where this picture looks otherwise than the one before.
    Areas Changes(const Drawing& before) const;

private:
    // What was added at once.
    struct Stroke {
        std::shared_ptr<Texture> texture;
        std::size_t vertex, index;  // The stroke's first ones.
        SDL_Rect where;
    };

    std::span<const SDL_Vertex> CornersOf(std::size_t stroke) const;
    std::span<const int> IndicesOf(std::size_t stroke) const;
    bool IsAlike(std::size_t stroke, const Drawing& other, std::size_t others) const;

    std::vector<Stroke> strokes_;
    std::vector<int> indices_;
};
