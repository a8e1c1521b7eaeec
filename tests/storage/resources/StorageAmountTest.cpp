/*
 * Checks that an amount, which is saved in parts split by chance, comes back whole from memory and
 * from its text. The two fixed sources force the ends of the split, which real chance would seldom
 * hit.
 */
#include "storage/records/StorageAmount.h"

#include <gtest/gtest.h>

#include <limits>

#include "util/formats/RandomSource.h"

namespace {

class Lowest : public RandomSource {
    int Draw(int) override { return 0; }
};

class Highest : public RandomSource {
    int Draw(int end) override { return end - 1; }
};

struct Wallet : StorageBase {
    StorageAmount Coins{this, "coins"};
};

int Read(const std::string& text) {
    Wallet wallet;
    EXPECT_TRUE(ReadStorage(text, wallet)) << text;
    return wallet.Coins.GetValue();
}

TEST(StorageAmountTest, KeepsEveryAmountHoweverItIsSplit) {
    Lowest lowest;
    Highest highest;
    RandomSource other;
    // 16'777'217 is the first whole number that a 32-bit float can't hold, so a part kept with too
    // little precision shows up here.
    for (const int value :
         {1, 5, 999'999, 16'777'215, 16'777'217, 1'234'567'891, std::numeric_limits<int>::max()})
        for (RandomSource* chance : std::initializer_list<RandomSource*>{&lowest, &highest, &other}) {
            Wallet wallet;
            wallet.Coins.SetValue(value, *chance);
            EXPECT_EQ(wallet.Coins.GetValue(), value);
            std::string text;
            StorageWriter writer(text, false);
            wallet.Write(writer);
            EXPECT_EQ(Read(text), value);
        }
}

TEST(StorageAmountTest, ADamagedAmountStaysOneThatCanBeSpent) {
    EXPECT_EQ(Read(R"({"coins": {"_vc0": 1e30, "_vc1": 5}})"), std::numeric_limits<int>::max());
    // One negative part spoils the whole amount: the result is 0, not the sum 2.
    EXPECT_EQ(Read(R"({"coins": {"_vc0": -3, "_vc1": 5}})"), 0);
}

}  // namespace
