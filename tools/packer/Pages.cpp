/*
 * Gives rectangles their pages and positions by keeping, for each page, the outline of what is
 * already filled. Arrange sorts indices rather than the places, so callers find their results in
 * the order they passed them. Each round guesses a page width, lets Fill try the waiting
 * rectangles on an empty Skyline, and widens the page while some are left over. What still does
 * not fit waits for the next page.
 */
#include "Pages.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <tuple>

namespace packer {

namespace {

// The upper edge of what a page holds so far, as steps from left to right. The next rectangle goes where it
// reaches least far down.
class Skyline {
public:
    Skyline(int width, int height) : width_(width), height_(height), steps_{{0, 0}} {}

    bool Put(Place& place) {
        std::optional<std::size_t> best;
        // One more than the lowest top edge that fits: on a page 100 high, a rectangle of 30
        // starts with 71, so 70 is still taken. The strict comparison below keeps the leftmost of
        // equal places.
        int bestY = height_ - place.height + 1;
        for (std::size_t i = 0; i < steps_.size() && steps_[i].x + place.width <= width_; ++i) {
            const int y = Lowest(i, place.width);
            if (y < bestY) best = i, bestY = y;
        }
        if (!best) return false;
        place.x = steps_[*best].x;
        place.y = bestY;
        Cover(*best, place);
        return true;
    }

private:
    struct Step {
        int x, y;
    };

    int Lowest(std::size_t first, int width) const {
        const int end = steps_[first].x + width;
        int y = 0;
        for (std::size_t i = first; i < steps_.size() && steps_[i].x < end; ++i) y = std::max(y, steps_[i].y);
        return y;
    }

    // On an empty page 100 wide, a rectangle of 30 by 20 turns {0,0} into {0,20}, {30,0}. Gaps
    // enclosed beneath it are lost.
    void Cover(std::size_t first, const Place& place) {
        const int end = place.x + place.width;
        std::size_t last = first;
        while (last + 1 < steps_.size() && steps_[last + 1].x < end) ++last;
        const Step rest{end, steps_[last].y};
        const auto begin = steps_.begin() + std::ptrdiff_t(first);
        const bool endsInside = (last + 1 < steps_.size() ? steps_[last + 1].x : width_) > end;
        auto next = steps_.erase(begin, steps_.begin() + std::ptrdiff_t(last) + 1);
        // The rest goes in first, as the new step is then inserted before it. If the rectangle
        // ends where the next step begins, there is no rest.
        if (endsInside) next = steps_.insert(next, rest);
        steps_.insert(next, {place.x, place.y + place.height});
    }

    int width_, height_;
    // Sorted by x, the first at 0; each reaches to the next one's x, the last to `width_`.
    std::vector<Step> steps_;
};

// The side of a square that holds them all, with some room for gaps.
int LikelyWidth(const std::vector<Place>& places, const std::vector<std::size_t>& order, int largest) {
    double area = 0;
    int widest = 0;
    for (std::size_t i : order) {
        area += double(places[i].width) * places[i].height;
        widest = std::max(widest, places[i].width);
    }
    // Needs `widest` <= `largest`, or clamp is undefined. Ten squares of 100 give 324.
    return std::clamp(int(std::sqrt(area * 1.05)), widest, largest);
}

// Puts as many as it can on a page of this size, in their order. Gives those that are left.
std::vector<std::size_t> Fill(std::vector<Place>& places, const std::vector<std::size_t>& waiting, int page,
                              int width, int height) {
    Skyline skyline(width, height);
    std::vector<std::size_t> left;
    for (std::size_t i : waiting) {
        const bool fits = skyline.Put(places[i]);
        // -1 keeps the rectangle out of this page's size in Arrange.
        places[i].page = fits ? page : -1;
        if (!fits) left.push_back(i);
    }
    return left;
}

}  // namespace

std::vector<PageSize> Arrange(std::vector<Place>& places, int largest) {
    std::vector<std::size_t> waiting(places.size());
    std::iota(waiting.begin(), waiting.end(), 0);
    std::sort(waiting.begin(), waiting.end(), [&](std::size_t a, std::size_t b) {
        // The index settles ties, so equal input gives equal pages.
        return std::tuple(-places[a].height, -places[a].width, a) <
               std::tuple(-places[b].height, -places[b].width, b);
    });

    std::vector<PageSize> pages;
    while (!waiting.empty()) {
        const int page = int(pages.size());
        int width = LikelyWidth(places, waiting, largest);
        std::vector<std::size_t> left = Fill(places, waiting, page, width, largest);
        // A little wider before there is one page more.
        while (!left.empty() && width < largest) {
            width = std::min(width + width / 16, largest);
            // Starts again with all of `waiting`, since the wider page is empty and overwrites the
            // earlier places.
            left = Fill(places, waiting, page, width, largest);
        }
        // Trimmed to what is used, so often smaller than the size tried.
        PageSize& size = pages.emplace_back();
        for (const Place& place : places) {
            if (place.page != page) continue;
            size.width = std::max(size.width, place.x + place.width);
            size.height = std::max(size.height, place.y + place.height);
        }
        waiting = std::move(left);
    }
    return pages;
}

}  // namespace packer
