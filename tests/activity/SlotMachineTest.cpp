/*
 * Tests the slot machine of the Thanksgiving event with chosen numbers in place of chance, and
 * then the check of the table it takes its rules from. A turn makes the reels, queues the draws
 * and plays, while the rules are set in the fixture and the date is set by the day. The draws are
 * thousandths: a probability of 0.1 hits with 0 to 99 and misses from 100 on. What the machine
 * remembers between turns lies in the storage, so the order of turns within a test matters.
 */
#include "activity/thanksgiving/SlotMachine.h"

#include <gmock/gmock.h>

#include <deque>
#include <string>
#include <tuple>

#include "activity/formats/ActivityTable.h"
#include "config/tables/formats/TableReader.h"
#include "storage/records/StorageMain.h"
#include "support/Day.h"
#include "support/Saves.h"
#include "util/formats/RandomSource.h"

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

// Stands outside the unnamed namespace, next to SlotField's own, because the templates of
// googletest would not find it in there.
static std::ostream& operator<<(std::ostream& out, const SlotField& field) {
    return out << field.node << ':' << field.bonus;
}

namespace {

// Chance as the test wants it; afterwards everything fails.
class ChosenChance : public RandomSource {
public:
    // An empty queue gives the highest number, which misses any probability that leaves room for a
    // miss. Queued numbers are given out as they are, without regard to the end.
    int Draw(int end) override {
        if (next.empty()) return end - 1;
        const int drawn = next.front();
        next.pop_front();
        return drawn;
    }
    std::deque<int> next;
};

class SlotMachineTest : public SaveTest {
protected:
    // A draw of 0 lies below any probability above zero, hence its name.
    static constexpr int sofa = 1, lamp = 2, rug = 3, least = 90, hit = 0;

    SlotMachineTest() {
        Start();
        rules.rewardNodes = {sofa, lamp, rug};
        rules.nodesFallback = {11, 12, 13};
        rules.lastBonuses = {51, 52, 53, 54, 55};
        rules.leastBonus = least;
        // In thousandths these are 100 for a hit, 50 more after each miss, 600 for a place rather
        // than a bonus, and 200 once only the fillers are left.
        rules.baseHitProb = 0.1f;
        rules.baseHitAccProb = 0.05f;
        rules.hitProbFurniture = 0.6f;
        rules.finalBaseProb = 0.2f;
        rules.progress1Count = 5;
        rules.progress2Count = 10;
        rules.normalProgressBonus = 61;
        rules.fullProgressBonus1 = 62;
        rules.fullProgressBonus2 = 63;
        SetDay(1);
    }
    static void SetDay(int day) { SetDate({2026, 11, day, 12}); }

    // Built anew for each call, so the counts and misses have to survive in the storage and not in
    // the object.
    SlotMachine Machine() {
        return {rules, Manager().GetStorage<StorageMain>()->ActivityData.ThanksGiving2021, chance};
    }
    SlotMachine::Turn Turn(std::deque<int> draws = {}) {
        // The reels come first, so the draws queued after them are left for the turn itself.
        // Assigning the queue also drops what an earlier turn didn't use.
        const auto reels = Machine().GenSlots();
        chance.next = std::move(draws);
        return Machine().Slot(reels);
    }

    ThanksGiving2021Config rules;
    ChosenChance chance;
};

TEST_F(SlotMachineTest, ReelsHaveAFieldForEachPlaceAndFiveInAll) {
    // Three places leave two fields free, and these take the last two bonuses, one at each end.
    // Seven places leave none.
    EXPECT_THAT(Machine().GenSlots(), ElementsAre(SlotField{.bonus = 54}, SlotField{sofa}, SlotField{lamp},
                                                  SlotField{rug}, SlotField{.bonus = 55}));
    rules.rewardNodes = {1, 2, 3, 4, 5, 6, 7};
    EXPECT_EQ(Machine().GenSlots().size(), 7u);
}

TEST_F(SlotMachineTest, PlacesComeInTheirOrderThenTheirBonusesAndThenTheFillers) {
    const struct {
        std::deque<int> draws;
        SlotField prize;
    } turns[] = {
        {{999}, {sofa}},      // The very first one always hits.
        {{99, 599}, {lamp}},  // A hit, and the next place.
        {{99, 600, 1}, {lamp, 12}},
        {{99, 600, 0}, {sofa, 11}},
        {{99}, {rug}},         // No bonus is left, so it must be the place,
        {{99, 0}, {rug, 13}},  // and now no place.
        {{199, 3}, {0, 54}},   // Everything is gone but the fillers.
        {{200}, {0, least}},
    };
    for (const auto& [draws, prize] : turns) {
        SCOPED_TRACE(testing::Message() << prize);
        rules.progress2Count = 1000;
        EXPECT_EQ(Turn(draws).prize, prize);
    }
}

TEST_F(SlotMachineTest, EachMissMakesTheNextHitLikelierUntilTheDayIsOver) {
    Turn({hit});
    // Each of these draws is exactly the probability of its turn, which is just too high to hit.
    // After the fourth miss it stands at 300, so 299 hits.
    for (const int probability : {100, 150, 200, 250}) EXPECT_EQ(Turn({probability}).hit, -1);
    EXPECT_GE(Turn({299, hit}).hit, 0);
    EXPECT_EQ(Turn({100}).hit, -1) << "it begins anew after a hit";
    SetDay(2);
    // The miss before has raised the probability to 150, and 100 would hit if the new day had not
    // set it back. This miss raises it to 150 again, so 149 hits.
    EXPECT_EQ(Turn({100}).hit, -1) << "and on the next day";
    EXPECT_GE(Turn({149, hit}).hit, 0);
}

TEST_F(SlotMachineTest, TheFifthTurnOfADayBringsABonusAndTheTenthAPlace) {
    for (int day = 1; day <= 3; ++day) {
        SetDay(day);
        const bool hasAll = day == 3;  // The first turn, and the tenth of two days.
        for (int turn = 1; turn <= 12; ++turn) {
            SCOPED_TRACE(testing::Message() << "day " << day << ", turn " << turn);
            // No draws are queued, so apart from the very first turn every one misses, and places
            // come from the tenth turns alone.
            const auto milestone = Turn().milestone;
            EXPECT_EQ(milestone.has_value(), turn == 5 || turn == 10);
            if (turn == 5) EXPECT_EQ(milestone, SlotField{.bonus = hasAll ? 62 : 61});
            // The first turn brings place 1, the tenth of day 1 place 2 and that of day 2 place 3,
            // so day 3 has only a bonus left to give.
            if (turn == 10) EXPECT_EQ(milestone, hasAll ? SlotField{.bonus = 63} : SlotField{day + 1});
        }
        // Twelve turns were played, but the count stops at the last milestone.
        EXPECT_EQ(Machine().CurDaySlotCount(), 10);
    }
    SetDay(1);
    EXPECT_EQ(Machine().CurDaySlotCount(), 0) << "a clock that was set forward and back closes nothing";
}

// ---- The table ----

TEST(ThanksgivingTableTest, RefusesWhatTheMachineCannotPlayBy) {
    // A table without faults, from which each case below changes a single thing.
    const std::string good = R"({"bonus": [{"id": 1, "num": 1}, {"id": 2, "num": 1}, {"id": 3, "num": 1},
            {"id": 4, "num": 1}, {"id": 5, "num": 1}], "activity_thanksgiving2021": [{"roomID": 901,
        "uiEntranceMain": "Slots", "baseHitProb": 0.1, "hitProbFurniture": 0.6,
        "rewardNodes": [11, 12], "nodesFallback": [1, 2], "lastBonuses": [1, 2, 3, 4, 5], "leastBonus": 1,
        "progress1Count": 5, "progress2Count": 10, "normalProgressBonus": 1, "fullProgressBonus1": 1,
        "fullProgressBonus2": 1, "levelCountPerGain": 2, "levelGainCoinCount": 4, "levelGainRefreshTime": 0,
        "giftResetTime": 5, "giftCenterBuyCount": 2}]})";
    const auto faults = [](const std::string& table) {
        // Stands for the question whether a named thing exists. All do but 901/13, which is node
        // 13 of room 901.
        return Tables::Faults<ActivityTable>(
            table, [](std::string_view, const std::string& name) { return name != "901/13"; });
    };
    EXPECT_THAT(faults(good), IsEmpty());
    // The text to replace, what takes its place, and a part of the fault expected. Equal counts,
    // such as 10 and 10, don't rise, and the hours run from 0 to 23.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"[11, 12]", "[11, 13]", "no place to win 901/13"},
        {"[11, 12]", "[11]", "one for each"},
        {"[1, 2, 3, 4, 5]", "[1, 2, 3, 4, 4]", "five different ones"},
        {"[1, 2, 3, 4, 5]", "[1, 2, 3, 4, 5, 6]", "no row 6 in \"bonus\""},
        {R"("progress1Count": 5)", R"("progress1Count": 10)", "have to rise"},
        {R"("levelCountPerGain": 2)", R"("levelCountPerGain": 0)", "no win would count"},
        {R"("levelGainRefreshTime": 0)", R"("levelGainRefreshTime": 24)", "no such hour"},
        {R"("giftResetTime": 5)", R"("giftResetTime": -1)", "no such hour"},
        {R"("giftCenterBuyCount": 2)", R"("giftCenterBuyCount": 4)", "4 isn't between 0 and 3"},
    };
    for (const auto& [from, to, fault] : cases) {
        std::string table = good;
        table.replace(table.find(from), std::string(from).size(), to);
        // Exactly one fault is allowed, so a change must not set off a second one.
        EXPECT_THAT(faults(table), ElementsAre(testing::HasSubstr(fault)));
    }
}

}  // namespace
