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

    void Cover(std::size_t first, const Place& place) {
        const int end = place.x + place.width;
        std::size_t last = first;
        while (last + 1 < steps_.size() && steps_[last + 1].x < end) ++last;
        const Step rest{end, steps_[last].y};
        const auto begin = steps_.begin() + std::ptrdiff_t(first);
        const bool endsInside = (last + 1 < steps_.size() ? steps_[last + 1].x : width_) > end;
        auto next = steps_.erase(begin, steps_.begin() + std::ptrdiff_t(last) + 1);
        if (endsInside) next = steps_.insert(next, rest);
        steps_.insert(next, {place.x, place.y + place.height});
    }

    int width_, height_;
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
    return std::clamp(int(std::sqrt(area * 1.05)), widest, largest);
}

}  // namespace

std::vector<PageSize> Arrange(std::vector<Place>& places, int largest) {
    std::vector<std::size_t> waiting(places.size());
    std::iota(waiting.begin(), waiting.end(), 0);
    std::sort(waiting.begin(), waiting.end(), [&](std::size_t a, std::size_t b) {
        return std::tuple(-places[a].height, -places[a].width, a) <
               std::tuple(-places[b].height, -places[b].width, b);
    });

    std::vector<PageSize> pages;
    while (!waiting.empty()) {
        Skyline skyline(LikelyWidth(places, waiting, largest), largest);
        PageSize size;
        std::vector<std::size_t> left;
        for (std::size_t i : waiting) {
            if (!skyline.Put(places[i])) {
                left.push_back(i);
                continue;
            }
            places[i].page = int(pages.size());
            size.width = std::max(size.width, places[i].x + places[i].width);
            size.height = std::max(size.height, places[i].y + places[i].height);
        }
        pages.push_back(size);
        waiting = std::move(left);
    }
    return pages;
}

}  // namespace packer
