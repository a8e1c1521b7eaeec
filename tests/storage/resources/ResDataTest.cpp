/*
 * Checks how a reward's amount is drawn from a range and how amounts and durations are written.
 */
#include "storage/resources/ResData.h"

#include <gtest/gtest.h>

#include <set>

#include "storage/resources/ResourceId.h"

namespace {

TEST(ResDataTest, ARangeIsDrawnOnce) {
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i) {
        // The bounds come in the wrong order on purpose, and both belong to the range. Num must
        // repeat what GenNum drew, or a player would see one amount and get another.
        ResNum amount;
        amount.Init("8,3");
        const int first = amount.GenNum();
        EXPECT_EQ(amount.Num(), first);
        drawn.insert(first);
    }
    EXPECT_EQ(drawn, std::set({3, 4, 5, 6, 7, 8}));
}

TEST(ResDataTest, ShowsAmountsAndTimes) {
    const struct {
        ResourceId id;
        const char *amount, *text;
    } cases[] = {{ResourceId::Coin, "250", "×250"},
                 {ResourceId::infinity_energy, "45", "0m"},
                 {ResourceId::infinity_energy, "5400", "1h 30m"},
                 {ResourceId::RemoveAdWithTime, "7230", "2h"},
                 {ResourceId::RemoveAdWithTime, "604800", "7d"}};
    // Durations are in seconds and are cut, not rounded: 7230 is two hours and 30 seconds, shown
    // as "2h".
    for (const auto& [id, amount, text] : cases) {
        ResData reward{int(id)};
        reward.num.Init(amount);
        EXPECT_EQ(reward.NumString("×"), text);
    }
}

}  // namespace
