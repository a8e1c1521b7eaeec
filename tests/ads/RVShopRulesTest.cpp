/*
 * Checks how RVShopRules picks a list for the day and walks through its things, skipping those of
 * no use. The rules keep their place in the saved record, so a new RVShopRules made for another
 * hour goes on where the last one stopped.
 */
#include "ads/RVShopRules.h"

#include <gtest/gtest.h>

#include <map>

#include "storage/records/StorageAdData.h"
#include "util/DateTime.h"

namespace {

class RVShopRulesTest : public testing::Test {
protected:
    // That hour of a day in March.
    RVShopRules At(int day, int hour = 12) {
        // The uses are looked up at the time of asking, so a test can change them under rules that
        // already exist.
        return {lists, [&](int list) { return uses[list]; }, saved,
                DateTime(2030, 3, day, hour).Milliseconds()};
    }
    // The list and the place of what comes next.
    std::pair<int, int> Next() const { return {saved.CurRVShopListID, saved.CurRVShopListIndex}; }

    std::vector<int> lists = {1, 2, 3};
    std::map<int, std::vector<bool>> uses = {
        {1, {true, false, true}}, {2, {false, false}}, {3, {false, true}}};
    StorageAdData saved;
};

TEST_F(RVShopRulesTest, EachDayHasTheNextListThatIsOfUse) {
    // List 2 has nothing of use, so day 2 goes from list 1 to list 3, and there to place 1. Day 3
    // wraps round to list 1. A clock set back to day 1 counts as a new day too.
    const std::tuple<int, int, std::pair<int, int>> times[] = {
        {1, 12, {1, 0}}, {1, 23, {1, 0}}, {2, 0, {3, 1}}, {3, 12, {1, 0}}, {1, 12, {3, 1}}};
    for (const auto& [day, hour, next] : times) {
        At(day, hour).Update();
        EXPECT_EQ(Next(), next) << day << " " << hour;
    }
    lists = {2, 1};
    // The day is the same, but list 3 is no longer among his, so a list is chosen anew: 2 is
    // useless, 1 is not.
    At(1).Update();
    EXPECT_EQ(Next(), std::pair(1, 0)) << "another kind of player has other lists";
}

TEST_F(RVShopRulesTest, OneThingComesAfterTheOther) {
    RVShopRules now = At(1);
    now.Update();
    now.Take(1, 0);
    // Place 1 is of no use, so 2 follows 0.
    EXPECT_EQ(Next(), std::pair(1, 2));
    now.Take(1, 0);
    now.Take(3, 2);
    EXPECT_EQ(Next(), std::pair(1, 2)) << "that was from another day";
    uses[1][2] = false;
    now.Update();
    EXPECT_TRUE(now.IsFinished()) << "he has got it elsewhere";
}

TEST_F(RVShopRulesTest, WhereNothingIsOfUseItStaysClosedUntilTomorrow) {
    uses = {{1, {false}}, {2, {false}}, {3, {false}}};
    At(1).Update();
    EXPECT_TRUE(At(1).IsFinished());
    uses = {{1, {true}}, {2, {true}}, {3, {true}}};
    // What becomes useful later that day doesn't open the shop again.
    At(1, 23).Update();
    EXPECT_TRUE(At(1).IsFinished());
    At(2).Update();
    EXPECT_FALSE(At(2).IsFinished());
}

}  // namespace
