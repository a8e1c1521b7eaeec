#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <vector>

#include "activity/ActivityDataManager.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "engine/data/Resources.h"
#include "engine/time/Clock.h"
#include "storage/records/StorageActivity.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "util/DateTime.h"
#include "util/formats/RandomSource.h"

namespace {

void SetDay(int day) { Clock::SetWallTime(DateTime(2026, 11, day, 12).ToUtc().Milliseconds()); }

// Plays by the game's own table, without any window.
class ThanksgivingTest : public SaveTest {
protected:
    ThanksgivingTest() {
        Start();
        Resources::SetFolder("build/pack.assets");
        ActivityDataManager::Instance().InitConfigs();
        SetDay(5);
    }
    int Pumpkins() const { return purse.GetRes(ResourceId::ThanksGivingCoin); }
    void Win(int levels) {
        for (int i = 0; i < levels; ++i) barn.NormalLevelPassed(true);
    }

    Global<UserData> purse;
    ActivityThanksGiving2021 barn;
};

TEST_F(ThanksgivingTest, EverySecondWinGrowsAPumpkinUpToFourADay) {
    barn.NormalLevelPassed(false);
    Win(1);
    EXPECT_EQ(Pumpkins(), 0);
    Win(1);
    EXPECT_EQ(Pumpkins(), 1);
    Win(10);
    EXPECT_EQ(Pumpkins(), 4);
    EXPECT_FALSE(barn.GetHarvest().hasGrown);
    SetDay(6);
    Win(2);
    EXPECT_EQ(Pumpkins(), 5);
    SetDay(5);  // The clock was wrong.
    Win(2);
    EXPECT_EQ(Pumpkins(), 6);
}

TEST_F(ThanksgivingTest, ATurnTakesAPumpkinAndGivesItsPrizeAtOnce) {
    const auto reels = barn.Machine().GenSlots();
    EXPECT_FALSE(barn.Slot(reels)) << "he has no pumpkin";
    purse.SetRes(ResourceId::ThanksGivingCoin, 200);
    EXPECT_TRUE(barn.Slot(reels)->prize.IsFurniture());
    EXPECT_EQ(Pumpkins(), 199);
    const int coins = purse.GetRes(ResourceId::Coin);
    int misses = 0;
    for (int turn = 0; turn < 20; ++turn) misses += barn.Slot(barn.Machine().GenSlots())->hit < 0 ? 1 : 0;
    EXPECT_GE(purse.GetRes(ResourceId::Coin), coins + 5 * misses);
}

// Ten wins a day, which are four pumpkins, and one with the day's gift.
TEST_F(ThanksgivingTest, HalfOfThePlayersAreDoneAfterTenDaysAndNobodyGetsRich) {
    constexpr int players = 400, days = 24;
    const auto& tables = ActivityDataManager::Instance();
    const ThanksGiving2021Config& rules = tables.GetActivityData(&ActivityTable::activity_thanksgiving2021);
    RandomSource chance(7);
    std::vector<int> done;
    std::map<ResourceId, int> won;
    for (int player = 0; player < players; ++player) {
        StorageActivityThanksGiving saved;
        SlotMachine machine(rules, saved, chance);
        int pumpkins = rules.initPumpkinCoin, lastDay = days + 1;
        const auto take = [&](const SlotField& prize) {
            if (prize.IsFurniture()) return;
            const ActivityBonusJson& bonus = *tables.GetActivityBonus(prize.bonus);
            won[ResourceId(bonus.rewardid)] += bonus.num;
            if (ResourceId(bonus.rewardid) == ResourceId::ThanksGivingCoin) pumpkins += bonus.num;
        };
        for (int day = 1; day <= days; ++day) {
            SetDay(day);
            for (pumpkins += rules.levelGainCoinCount + rules.dailyBonusThanksGivingCoin; pumpkins > 0;
                 --pumpkins) {
                const SlotMachine::Turn turn = machine.Slot(machine.GenSlots());
                take(turn.prize);
                if (turn.milestone) take(*turn.milestone);
            }
            if (machine.IsAllFurnitureGot()) lastDay = std::min(lastDay, day);
        }
        done.push_back(lastDay);
    }
    std::ranges::sort(done);
    EXPECT_NEAR(done[players / 2], 10, 1);
    EXPECT_NEAR(done[players * 9 / 10], 15, 1);
    constexpr int wins = 10 * days;
    EXPECT_LT(won[ResourceId::Coin] / players, wins * 60 / 20);
    EXPECT_LT(won[ResourceId::Diamond] / players, wins * 2 / 3 / 10);
}

}  // namespace
