#include "ads/RVMarketRules.h"

#include <gtest/gtest.h>

#include "storage/records/StorageAdData.h"
#include "util/DateTime.h"

namespace {

// Each place has two offers on its first day, one on the second, and another from the third on.
class RVMarketRulesTest : public testing::Test {
protected:
    // That hour of a day in March.
    RVMarketRules At(int day, int hour = 12) {
        const auto days = [](int) { return std::vector<std::vector<int>>{{1, 2}, {3}, {4}}; };
        return {days, saved, DateTime(2030, 3, day, hour).Milliseconds()};
    }
    // What a place has, and whether the player has had it.
    std::pair<int, bool> Offer() {
        const auto offer = At(1).OfferAt(0);
        return {offer->id, offer->isTaken};
    }

    StorageAdData saved;
};

TEST_F(RVMarketRulesTest, ADayEndsAtThreeInTheMorning) {
    constexpr std::int64_t hour = 3'600'000;
    At(1, 1).Update();
    EXPECT_EQ(At(1, 1).TimeLeft(), 26 * hour);
    At(1, 12).Watch(0, 1);
    At(2, 2).Update();
    EXPECT_EQ(Offer(), std::pair(2, false));
    At(2, 3).Update();
    EXPECT_EQ(Offer(), std::pair(3, false));
    for (const int day : {3, 4, 7}) {
        At(day).Update();
        EXPECT_EQ(Offer(), std::pair(4, false)) << "the last offers come every day";
    }
    At(1).Update();
    EXPECT_EQ(At(1).TimeLeft(), 15 * hour) << "the clock had been wrong";
}

TEST_F(RVMarketRulesTest, OneOfferAfterTheOtherIsEarned) {
    RVMarketRules now = At(1);
    now.Update();
    EXPECT_FALSE(now.Watch(0, 2));
    EXPECT_EQ(Offer(), std::pair(1, false));
    EXPECT_TRUE(now.Watch(0, 2));
    EXPECT_EQ(Offer(), std::pair(2, false));
    EXPECT_TRUE(now.Watch(0, 1)) << "the next one begins anew";
    EXPECT_EQ(Offer(), std::pair(2, true));
}

}  // namespace
