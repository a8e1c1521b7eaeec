/*
 * Checks which prize each possible number draws from a pool of prizes with counts.
 */
#include <gtest/gtest.h>

#include <string>

#include "activity/easter/EggPool.h"
#include "util/formats/RandomSource.h"

namespace {

using enum Easter2022EggReward::RewardType;

// Returns its number whatever the bound, so a test can go through the draws one by one.
struct Always : RandomSource {
    explicit Always(int number) : number(number) {}
    int Draw(int) override { return number; }
    int number;
};

TEST(EggPoolTest, EachPrizeThatIsLeftHasTheSameChanceAndPlacesComeInTheirOrder) {
    const EggPool pool = {{{Node, 1}, 0},        {{Node, 2}, 1},   {{Node, 3}, 1},
                          {{Resource, 7, 5}, 2}, {{Effect, 8}, 0}, {{Resource, 9}, 1}};
    ASSERT_EQ(CountPrizes(pool), 5);
    std::string found;
    for (int hit = 0; hit < 5; ++hit) {
        Always chance(hit);
        found += std::to_string(DrawPrize(pool, chance).id);
    }
    // Two places are left, so hits 0 and 1 both give the first of them, 2; then 7 counts twice and
    // 9 once.
    EXPECT_EQ(found, "22779");
}

}  // namespace
