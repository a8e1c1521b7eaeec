#pragma once

#include <memory>
#include <span>
#include <vector>

#include <SDL_render.h>

class Texture;

// A whole picture as triangles, from the back to the front. To make one is quick, and to bring it to the
// screen is not: so each is compared with the last one first, and while the player thinks, nothing is drawn.
class Drawing {
public:
    // A painter puts its vertices here, in pixels, and then adds the triangles that they make.
    std::vector<SDL_Vertex> vertices;
    // Three indices each, counted from the vertex `first`. Without a texture they are plainly coloured.
    void Add(const std::shared_ptr<Texture>& texture, std::size_t first, std::span<const int> indices);
    void Clear();

    void Draw(SDL_Renderer* renderer) const;
    bool operator==(const Drawing& other) const;

private:
    // What follows each other with one texture goes to the screen in one call.
    struct Part {
        std::shared_ptr<Texture> texture;
        std::size_t vertex, index;  // Its first ones.
        bool operator==(const Part&) const = default;
    };

    std::vector<Part> parts_;
    std::vector<int> indices_;
};
