/*
 * Follows a shared counter for two items from call to call, so the order matters: a removal stops
 * at 0, while adding a negative amount goes below it, from 0 to -1.
 */
#include "tilegame/progression/spare/TempUseItemData.h"

#include <gtest/gtest.h>

TEST(TempUseItemDataTest, TakingAwayEndsAtNone) {
    constexpr int magnet = 1, broom = 2;
    auto& used = TempUseItemData::Instance();
    EXPECT_EQ(used.AddCount(magnet, 3), 3);
    EXPECT_EQ(used.AddCount(magnet, 2), 5);
    EXPECT_EQ(used.RemoveCount(magnet, 1), 4);
    EXPECT_EQ(used.RemoveCount(magnet, 9), 0);
    EXPECT_EQ(used.RemoveCount(broom, 1), 0);
    EXPECT_EQ(used.AddCount(broom, -1), -1);
    used.AddCount(magnet, 7);
    used.ClearCount(broom);
    EXPECT_EQ(used.GetCount(broom), 0);
    EXPECT_EQ(used.GetCount(magnet), 7);
    used.Reset();
    EXPECT_EQ(used.GetCount(magnet), 0);
}
