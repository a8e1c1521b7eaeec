#include "engine/draw/Areas.h"

#include <algorithm>

namespace {

long PixelsIn(const SDL_Rect& area) { return long(area.w) * area.h; }

// Whether one larger area is drawn sooner than the two. A round takes as long as some ten thousand pixels.
bool AreBetterAsOne(const SDL_Rect& a, const SDL_Rect& b) {
    constexpr long round = 10000;
    SDL_Rect both;
    SDL_UnionRect(&a, &b, &both);
    return PixelsIn(both) <= PixelsIn(a) + PixelsIn(b) + round;
}

}  // namespace

void Areas::Add(SDL_Rect area) {
    if (SDL_RectEmpty(&area)) return;
    const auto isNear = [&area](const SDL_Rect& other) { return AreBetterAsOne(area, other); };
    // What has grown may reach the next one.
    for (auto near = areas_.begin(); (near = std::ranges::find_if(areas_, isNear)) != areas_.end();) {
        SDL_UnionRect(&area, &*near, &area);
        areas_.erase(near);
    }
    areas_.push_back(area);
}
