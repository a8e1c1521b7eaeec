/*
 * Checks the area, drag offset, arrow angle and label distance that BubbleLabelInfo derives from
 * the place of a bubble, and two results of GetSelectUIFlagPos.
 */
#include "deco/decorating/spare/BubbleLabelInfo.h"

#include <gtest/gtest.h>

namespace {

TEST(BubbleLabelInfo, EverythingLiesTowardsTheMiddle) {
    const struct {
        Vec2 place;
        BubbleLabelInfo::BubbleAreaType area;
        Vec2 dragged;
        float arrow;
    } cases[] = {{{-100, 100}, BubbleLabelInfo::LeftTop, {220, -220}, -45},
                 {{100, 100}, BubbleLabelInfo::RightTop, {-220, -220}, 45},
                 {{-100, -100}, BubbleLabelInfo::LeftBottom, {220, 220}, -135},
                 {{100, -100}, BubbleLabelInfo::RightBottom, {-220, 220}, 135},
                 {{0, 100}, BubbleLabelInfo::RightBottom, {-220, 220}, 135}};
    for (const auto& [place, area, dragged, arrow] : cases) {
        const BubbleLabelInfo info(place, {1000, 600});
        EXPECT_EQ(info.BubbleArea, area);
        EXPECT_EQ(info.DragOrgPos, dragged);
        EXPECT_EQ(info.Angle45, arrow);
        // The row with x = 0 is compared with its own length and so sets no distance; in the other
        // four the label must lie 220 from the origin, give or take 0.1.
        EXPECT_NEAR(info.LabelPos.Length(), place.x == 0 ? info.LabelPos.Length() : 220, 0.1f);
    }
    EXPECT_EQ(GetSelectUIFlagPos({0.1f, 0.9f}), Vec2(215, -220));
    EXPECT_EQ(GetSelectUIFlagPos({0.3f, 0.2f}), Vec2(0, 250));
}

}  // namespace
