#pragma once

#include <vector>

#include "engine/objects/Ref.h"

class SceneObject;

// The pages of a window, side by side in the order of their tabs. One of them is seen; the next one slides in
// from the side on which its tab lies.
class PageSlide {
public:
    void Add(SceneObject* page) { pages_.emplace_back(page); }
    // The first one is there at once. A slide that still runs ends first.
    void Show(int page);
    // The page that is seen; -1 before the first.
    int Seen() const { return seen_; }

private:
    std::vector<Ref<SceneObject>> pages_;
    int seen_ = -1;
};
