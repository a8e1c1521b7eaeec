/*
 * Checks the pumpkins and the slot machine of the Thanksgiving event by the game's own table,
 * without a window. Won levels grow pumpkins in the purse, and a turn takes one and pays its prize
 * at once. A simulation of many players then tells whether the table lets them finish in good time
 * without making them rich. At last the game is killed during its turns, and the purse is compared
 * with the saved counters.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <map>
#include <vector>

#include "activity/ActivityDataManager.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "engine/data/Resources.h"
#include "engine/time/Clock.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Kills.h"
#include "support/Saves.h"
#include "util/formats/RandomSource.h"

namespace {

// Hour 12 keeps each day well away from midnight, where the event would start to count anew.
void SetDay(int day) { SetDate({2026, 11, day, 12}); }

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
    // With the two wins before, these ten would make six pumpkins, but the day ends at four. The
    // last win has grown none, which is what the harvest tells.
    Win(10);
    EXPECT_EQ(Pumpkins(), 4);
    EXPECT_FALSE(barn.GetHarvest().hasGrown);
    SetDay(6);
    Win(2);
    EXPECT_EQ(Pumpkins(), 5);
    // Any other day starts a new count, an earlier one too. Here two more wins on day 5 still
    // bring a pumpkin, though that day had its four.
    SetDay(5);  // The clock was wrong.
    Win(2);
    EXPECT_EQ(Pumpkins(), 6);
}

TEST_F(ThanksgivingTest, ATurnTakesAPumpkinAndGivesItsPrizeAtOnce) {
    const auto reels = barn.Machine().GenSlots();
    // Without a pumpkin there is no result at all, rather than a turn that misses.
    EXPECT_FALSE(barn.Slot(reels)) << "he has no pumpkin";
    purse.SetRes(ResourceId::ThanksGivingCoin, 200);
    EXPECT_TRUE(barn.Slot(reels)->prize.IsFurniture());
    EXPECT_EQ(Pumpkins(), 199);
    const int coins = purse.GetRes(ResourceId::Coin);
    int misses = 0;
    // A hit below 0 is a miss. Each miss brings at least 5 coins, and as hits may bring coins too,
    // the sum below is only a lower bound.
    for (int turn = 0; turn < 20; ++turn) misses += barn.Slot(barn.Machine().GenSlots())->hit < 0 ? 1 : 0;
    EXPECT_GE(purse.GetRes(ResourceId::Coin), coins + 5 * misses);
}

// Ten wins a day, which are four pumpkins, and one with the day's gift.
TEST_F(ThanksgivingTest, HalfOfThePlayersAreDoneAfterTenDaysAndNobodyGetsRich) {
    constexpr int players = 400, days = 24;
    const auto& tables = ActivityDataManager::Instance();
    const ThanksGiving2021Config& rules = tables.GetActivityData(&ActivityTable::activity_thanksgiving2021);
    // A fixed seed gives the same players on each run, so the narrow limits below do not fail by
    // chance.
    RandomSource chance(7);
    std::vector<int> done;
    std::map<ResourceId, int> won;
    for (int player = 0; player < players; ++player) {
        StorageActivityThanksGiving saved;
        SlotMachine machine(rules, saved, chance);
        // One day past the end stands for a player who never gets done, so he sorts behind all
        // others.
        int pumpkins = rules.initPumpkinCoin, lastDay = days + 1;
        const auto take = [&](const SlotField& prize) {
            if (prize.IsFurniture()) return;
            const ActivityBonusJson& bonus = *tables.GetActivityBonus(prize.bonus);
            won[ResourceId(bonus.rewardid)] += bonus.num;
            // Pumpkins that are won go back into the loop below and are played on the same day.
            if (ResourceId(bonus.rewardid) == ResourceId::ThanksGivingCoin) pumpkins += bonus.num;
        };
        for (int day = 1; day <= days; ++day) {
            SetDay(day);
            // The day's pumpkins are added once at its start, then each turn costs one until none
            // is left.
            for (pumpkins += rules.levelGainCoinCount + rules.dailyBonusThanksGivingCoin; pumpkins > 0;
                 --pumpkins) {
                const SlotMachine::Turn turn = machine.Slot(machine.GenSlots());
                take(turn.prize);
                if (turn.milestone) take(*turn.milestone);
            }
            // The least day stays: done on day 7 gives min(25, 7) = 7, and the later days do not
            // change it.
            if (machine.IsAllFurnitureGot()) lastDay = std::min(lastDay, day);
        }
        done.push_back(lastDay);
    }
    std::ranges::sort(done);
    // The player in the middle, number 200 of 400, is done between day 9 and day 11. Nine out of
    // ten are by day 16 at the latest.
    EXPECT_NEAR(done[players / 2], 10, 1);
    EXPECT_NEAR(done[players * 9 / 10], 15, 1);
    constexpr int wins = 10 * days;
    // For 240 wins the average has to stay below 240 * 60 / 20 = 720 coins and below 240 * 2 / 3 /
    // 10 = 16 diamonds.
    EXPECT_LT(won[ResourceId::Coin] / players, wins * 60 / 20);
    EXPECT_LT(won[ResourceId::Diamond] / players, wins * 2 / 3 / 10);
}

// ---- A player whose game is killed in the middle of it ----

class SlotKillTest : public ThanksgivingTest, public testing::WithParamInterface<int> {
protected:
    // More pumpkins than turns, so that no turn is refused for want of one.
    static constexpr int pumpkins = 100, turns = 30;
    static StorageActivityThanksGiving& Saved() {
        return Manager().GetStorage<StorageMain>()->ActivityData.ThanksGiving2021;
    }

    void Turn() {
        // After thirty turns a new round begins with an empty save and a full purse, so that there
        // are always fields left to win.
        if (Saved().CurDaySlotCount == 0 || Saved().CurDaySlotCount >= turns) {
            Saved().Clear();
            purse.SetRes(ResourceId::ThanksGivingCoin, pumpkins);
        }
        barn.Slot(barn.Machine().GenSlots());
    }
    // Each turn has cost a pumpkin, and the fields that are gone have brought theirs.
    void Check() {
        Restart();
        const auto& tables = ActivityDataManager::Instance();
        const ThanksGiving2021Config& rules =
            tables.GetActivityData(&ActivityTable::activity_thanksgiving2021);
        // After 12 turns, with one field gone that brought 10 pumpkins, it is 100 - 12 + 10 = 98.
        int expected = pumpkins - Saved().CurDaySlotCount;
        for (std::size_t i = 0; i < rules.rewardNodes.size(); ++i) {
            const ActivityBonusJson& bonus = *tables.GetActivityBonus(rules.nodesFallback[i]);
            // A field is gone at its second hit. Its bonus stands at the same index in
            // nodesFallback, so the two lists have to keep the same order.
            const bool isGone = Saved().RoomNodesHitCounts.Get(rules.rewardNodes[i]) == 2;
            if (isGone && ResourceId(bonus.rewardid) == ResourceId::ThanksGivingCoin) expected += bonus.num;
        }
        EXPECT_EQ(Pumpkins(), expected);
        constexpr std::int64_t longestGame = 5000;
        // Moves the clock on by more than a game takes, so that the next game does not begin
        // before the last one has ended.
        Clock::SetWallTime(Clock::WallTime() + longestGame);
    }
};

TEST_P(SlotKillTest, NoTurnIsTornApart) {
    KillGames(
        GetParam(), [this] { Restart(); }, [this] { Turn(); }, [this] { Check(); });
}
INSTANTIATE_TEST_SUITE_P(Players, SlotKillTest, testing::Range(0, 4));

}  // namespace
