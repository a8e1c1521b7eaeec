/*
 * Checks on tiny pictures where AddWatermark puts a sign, by comparing the red values as text.
 */
#include "social/friends/spare/ShareUtils.h"

#include <gtest/gtest.h>

namespace {

Pixels Plain(int width, int height, std::uint8_t value) {
    return {width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4, value)};
}

// Its red values, one line a row.
std::string RedOf(const Pixels& picture) {
    std::string rows;
    // The line ends after each full row: at width 3 the third pixel gives 3 % 3 = 0. An empty
    // picture never gets to the division.
    for (std::size_t i = 0; i < picture.rgba.size(); i += 4)
        rows += std::to_string(picture.rgba[i]) + ((i / 4 + 1) % std::size_t(picture.width) ? " " : "\n");
    return rows;
}

// x and y are distances from the right and the lower edge. A sign of 1 by 1 at 1, 1 lands in
// column 3 - 1 - 1 = 1 and row 2 - 1 - 1 = 0. One of 9 by 9 is cut to the picture, and an empty
// one changes nothing.
TEST(ShareUtilsTest, TheSignLiesInTheLowerRightCorner) {
    const struct {
        int width, height, x, y;
        const char* red;
    } cases[] = {{1, 1, 0, 0, "0 0 0\n0 0 255\n"},
                 {1, 1, 1, 1, "0 255 0\n0 0 0\n"},
                 {3, 1, 0, 0, "0 0 0\n255 255 255\n"},
                 {9, 9, 0, 0, "255 255 255\n255 255 255\n"}};
    for (const auto& [width, height, x, y, red] : cases) {
        Pixels picture = Plain(3, 2, 0);
        ShareUtils::AddWatermark(picture, Plain(width, height, 255), x, y);
        EXPECT_EQ(RedOf(picture), red) << width << " at " << x;
    }
    Pixels picture = Plain(3, 2, 7);
    ShareUtils::AddWatermark(picture, {});
    EXPECT_EQ(RedOf(picture), RedOf(Plain(3, 2, 7))) << "there is none";
}

}  // namespace
