/*
 * Checks the piggy bank's rules against a small fixed table: how long a bank lives, how it fills
 * and what follows once it opens. A rules object is made for one moment in time, while what must
 * last lies in `saved`, which they all share. So a test moves the clock by making another object,
 * and an older one sees what that changed.
 */
#include "shop/bonus/PiggyBankRules.h"

#include <gtest/gtest.h>

#include <tuple>

#include "ads/formats/AdTable.h"
#include "storage/records/StorageAdData.h"
#include "util/DateTime.h"
#include "util/formats/FindRow.h"

namespace {

// Two banks a day, from 10 to 22 o'clock: up to 20 diamonds for two videos, and up to 100 for money.
class PiggyBankRulesTest : public testing::Test {
protected:
    PiggyBankRules At(const DateTime& time) {
        return {day, [&](int id) { return FindRow(banks, id); }, settings, saved, time.Milliseconds()};
    }

    const std::vector<PiggyBankDataJson> banks = {
        {.id = 1,
         .type = PiggyBankDataJson::Videos,
         .watchTimes = 2,
         .gem1st = 10,
         .gem2nd = 20,
         .levelGem = 10},
        {.id = 2, .type = PiggyBankDataJson::Bought, .gem1st = 60, .gem2nd = 100, .levelGem = 30}};
    const std::vector<int> day = {1, 2};
    const AdGlobalDataJson settings{.PiggyBank_Exist_Time = "10#22"};
    StorageAdData saved;
};

TEST_F(PiggyBankRulesTest, LivesFromItsFirstToItsLastHour) {
    At({2030, 5, 1, 12}).Update();
    At({2030, 5, 1, 12}).AddChest();
    // The rows run in order on the same save. At 22:00:00 the bank is still there, a second later
    // it is gone. Once the clock goes back to the first day, its 10 diamonds are there again.
    const std::tuple<DateTime, int, int> times[] = {
        {{2030, 5, 1, 22}, 1, 10}, {{2030, 5, 1, 22, 0, 1}, 0, 0}, {{2030, 5, 2, 9, 59, 59}, 0, 0},
        {{2030, 5, 2, 10}, 1, 0},  {{2030, 5, 3, 12}, 1, 0},       {{2030, 5, 1, 12}, 1, 10},
        {{2030, 5, 1, 23}, 0, 0},
    };
    for (const auto& [time, bank, diamonds] : times) {
        At(time).Update();
        EXPECT_EQ(saved.CurPiggyID, bank) << time.Text("yyyy-MM-dd HH:mm:ss");
        EXPECT_EQ(saved.CurPiggyDiamond, diamonds) << time.Text("yyyy-MM-dd HH:mm:ss");
    }
}

TEST_F(PiggyBankRulesTest, TheNextOneComesWhenItOpensAndAfterTheLastThereIsNoneToday) {
    PiggyBankRules now = At({2030, 5, 1, 12});
    now.Update();
    std::string phases;
    // Notes the phase before each chest goes in: 0, 1, 2 at 0, 10 and 20 diamonds in the first
    // bank, then 0, 0, 1, 1, 2 at 0, 30, 60, 90 and 100 in the second, where 120 is cut to 100.
    const auto win = [&](int chests) {
        while (chests-- > 0) {
            phases += std::to_string(now.Phase());
            now.AddChest();
        }
    };
    win(3);
    EXPECT_FALSE(now.Open());
    EXPECT_TRUE(now.Open()) << "with the second video";
    win(5);
    EXPECT_EQ(phases, "01200112");
    EXPECT_TRUE(now.Open());
    At({2030, 5, 1, 21}).Update();
    EXPECT_EQ(now.Phase(), -1);
    At({2030, 5, 2, 10}).Update();
    EXPECT_EQ(now.Current()->id, 1);
}

}  // namespace
