#pragma once

#include <vector>

namespace packer {

// A sprite's place on an atlas page, in pixels.
struct Place {
    int width = 0, height = 0;
    int page = 0, x = 0, y = 0;
};

// Finds a place for each rectangle, on as few and small pages as come easily, none larger than `largest` on
// either side. Gives the pages' sizes. Every rectangle must fit on a page.
struct PageSize {
    int width = 0, height = 0;
};
std::vector<PageSize> Arrange(std::vector<Place>& places, int largest);

}  // namespace packer
