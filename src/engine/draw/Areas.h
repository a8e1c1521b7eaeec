#pragma once

#include <vector>

#include <SDL_rect.h>

// The parts of a picture that are drawn anew. To draw two of them takes two rounds, so what lies close
// together becomes one.
class Areas {
public:
    void Add(SDL_Rect area);

    bool IsEmpty() const { return areas_.empty(); }
    auto begin() const { return areas_.begin(); }
    auto end() const { return areas_.end(); }

private:
    std::vector<SDL_Rect> areas_;
};
