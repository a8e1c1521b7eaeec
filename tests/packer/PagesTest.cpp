/*
 * Puts random sets of rectangles through Arrange and checks the answer by brute force: each lies
 * inside its page and clear of the others there, and the pages are well filled.
 */
#include "packer/Pages.h"

#include <gtest/gtest.h>

#include <random>

namespace packer {

namespace {

TEST(PagesTest, PlacesNeverOverlapNorLeaveTheirPage) {
    // A fixed seed gives the same sizes in every run, so a failure can be repeated.
    std::mt19937 random(7);
    for (const auto& [count, longest] : {std::pair(1, 100), {300, 60}, {80, 100}, {500, 100}}) {
        SCOPED_TRACE(count);
        std::vector<Place> places;
        for (int i = 0; i < count; ++i)
            places.push_back({.width = int(random() % longest) + 1, .height = int(random() % longest) + 1});
        const std::vector<PageSize> pages = Arrange(places, 256);

        double used = 0, there = 0;
        for (const PageSize& page : pages) there += page.width * page.height;
        for (std::size_t i = 0; i < places.size(); ++i) {
            const Place& a = places[i];
            used += a.width * a.height;
            // at() catches a page number out of range before the next line indexes without a
            // check.
            ASSERT_TRUE(a.x >= 0 && a.x + a.width <= pages.at(a.page).width);
            ASSERT_TRUE(a.y >= 0 && a.y + a.height <= pages[a.page].height);
            for (std::size_t j = 0; j < i; ++j) {
                const Place& b = places[j];
                ASSERT_TRUE(a.page != b.page || a.x + a.width <= b.x || b.x + b.width <= a.x ||
                            a.y + a.height <= b.y || b.y + b.height <= a.y)
                    << i << " lies on " << j;
            }
        }
        // This holds for a single place too: one of 50 by 50 may get a page of 3333 units at most.
        EXPECT_GT(used / there, 0.75) << "the pages are mostly empty";
    }
}

}  // namespace

}  // namespace packer
