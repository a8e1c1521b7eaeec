/*
 * Checks the arithmetic of returning and unlimited energy at moments that the test picks. The
 * fixture keeps the save and the table row, and At lays new rules over them for one moment, so
 * time moves by passing another number while the state stays in wallet. Clocks here count
 * milliseconds, but EnergyRefillTime is in seconds: 1800 is half an hour.
 */
#include "storage/resources/EnergyRules.h"

#include <gtest/gtest.h>

#include <limits>

#include "config/tables/MainDataConfigManager.h"
#include "storage/records/StorageTovel.h"
#include "util/DateTime.h"

namespace {

constexpr std::int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;
constexpr std::int64_t now = 1'900'000'000'000;

class EnergyRulesTest : public testing::Test {
protected:
    EnergyRules At(std::int64_t time) { return {wallet, config, time}; }

    StorageTovel wallet;
    GlobalDataJson config{
        .MaxUserEnergy = 5, .EnergyRefillTime = 1800, .EnergyRefillAmount = 1, .EnergyGemPrice = 20};
};

TEST_F(EnergyRulesTest, EnergyComesBackWithTime) {
    // With 50 minutes gone, one period of 30 is paid and the other 20 stay on the clock. After 100
    // minutes three refills make the energy full, and the rest is dropped. A clock of 0 means that
    // none has begun, so "years away" starts at 1.
    const struct {
        const char* name;
        int energy;
        std::int64_t clock;  // When the period began,
        int refill;
        std::int64_t clockAfter;
    } cases[] = {
        {"a minute too early", 2, now - 29 * minute, 0, now - 29 * minute},
        {"what is begun counts on", 2, now - 50 * minute, 1, now - 20 * minute},
        {"no more than is missing", 2, now - 100 * minute, 3, now},
        {"years away", 0, 1, 5, now},
        {"full", 5, now - 100 * minute, 0, now - 100 * minute},
        {"a new player", 0, 0, 0, now},
        {"the device's clock was set back", 2, now + day, 0, now},
    };
    for (const auto& [name, energy, clock, refill, clockAfter] : cases) {
        wallet.Energy = energy;
        wallet.LastAddEnergyTime = clock;
        EXPECT_EQ(At(now).TakeRefill(), refill) << name;
        EXPECT_EQ(wallet.LastAddEnergyTime, clockAfter) << name;
    }
    config.EnergyRefillTime = 0;
    wallet.Energy = 0;
    EXPECT_EQ(At(now + day).TakeRefill(), 0) << "no time for a refill in the table";
}

TEST_F(EnergyRulesTest, ThePeriodBeginsWhenSomethingIsMissing) {
    EXPECT_TRUE(At(now).Set(100));
    EXPECT_EQ(wallet.Energy, 5);
    EXPECT_EQ(At(now).TimeToFull(), 0);

    EXPECT_TRUE(At(now + hour).Set(4));
    // The second loss must not restart the period: 20 of its 30 minutes are over, so 10 remain,
    // and another 30 fill the second gap.
    EXPECT_TRUE(At(now + hour + 20 * minute).Set(3));
    EXPECT_EQ(At(now + hour + 20 * minute).TimeToRefill(), 10 * minute);
    EXPECT_EQ(At(now + hour + 20 * minute).TimeToFull(), 40 * minute);

    EXPECT_FALSE(At(now).Set(-1));
    EXPECT_EQ(wallet.Energy, 3);
}

TEST_F(EnergyRulesTest, AChangedProgressMayHoldAnyNumber) {
    using Limits = std::numeric_limits<std::int64_t>;
    for (const std::int64_t number : {Limits::min(), Limits::max()}) {
        wallet.Energy = number < 0 ? std::numeric_limits<int>::min() : 0;
        wallet.LastAddEnergyTime = wallet.UnlimitEnergyEndUTCTimeInSeconds = number;
        EXPECT_GE(At(now).TimeToFull(), 0);
        EXPECT_EQ(At(now).UnlimitedTime() > 0, number > 0);
        EXPECT_EQ(At(now).TakeRefill(), 0) << "a new period begins";
        EXPECT_GE(DateTime::FromMilliseconds(number).AddMilliseconds(number).Hour(), 0);
    }
}

TEST_F(EnergyRulesTest, UnlimitedTimeAddsUp) {
    At(now).AddUnlimitedTime(hour);
    At(now + 10 * minute).AddUnlimitedTime(30 * day);
    EXPECT_EQ(At(now + 10 * minute).UnlimitedTime(), 30 * day + 50 * minute);
    // The 30 days and 50 minutes have become exactly 30 days by now, and taking 29 away leaves
    // one.
    At(now + hour).AddUnlimitedTime(-29 * day);
    EXPECT_EQ(At(now + hour).UnlimitedTime(), day);
    EXPECT_EQ(At(now + 2 * day).UnlimitedTime(), 0);

    At(now + 3 * day).AddUnlimitedTime(hour);
    EXPECT_EQ(At(now + 3 * day).UnlimitedTime(), hour)
        << "time that has run out doesn't count against new time";
    At(now + 2 * day).AddUnlimitedTime(hour);
    EXPECT_GE(At(now + 2 * day).UnlimitedTime(), 2 * hour) << "the clock was set back";
}

}  // namespace
