/*
 * Decides what each turn of the slot machine brings, and keeps the state of the places in the
 * saved progress. A place moves from ToWin through Won to Gone, and its field on the reels changes
 * with it. Slot rolls a hit, notes the prize with Take, counts the turn and then looks for a
 * milestone of the day. The reels belong to the caller, who should pass them through Renew after a
 * turn so that they match the saved states again.
 */
#include "activity/thanksgiving/SlotMachine.h"

#include <algorithm>
#include <cmath>

#include "activity/formats/ActivityTable.h"
#include "storage/records/StorageActivity.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"
#include "util/formats/RandomSource.h"

// ---- The places ----

SlotMachine::State SlotMachine::StateOf(int node) const {
    // A stored count beyond the last state reads as Gone: 5 becomes 2.
    return State(std::clamp<int>(saved_.RoomNodesHitCounts.Get(node), ToWin, Gone));
}

bool SlotMachine::AreAll(State atLeast) const {
    // The states are ordered, so asking for Won also accepts Gone.
    return std::ranges::all_of(rules_.rewardNodes, [&](int node) { return StateOf(node) >= atLeast; });
}

int SlotMachine::NextNode() const {
    const auto next =
        std::ranges::find_if(rules_.rewardNodes, [&](int node) { return StateOf(node) == ToWin; });
    return next == rules_.rewardNodes.end() ? 0 : *next;
}

SlotField SlotMachine::FieldOf(int node) const {
    if (StateOf(node) == ToWin) return {.node = node};
    // The place's index in rewardNodes picks its bonus from nodesFallback, so both lists must run
    // in the same order, and the node must be among the rewardNodes.
    const auto place = std::ranges::find(rules_.rewardNodes, node) - rules_.rewardNodes.begin();
    return {node, rules_.nodesFallback[std::size_t(place)]};
}

// ---- The reels ----

// What fills them up stands at both ends, and nothing twice.
std::vector<SlotField> SlotMachine::GenSlots() const {
    std::vector<SlotField> reels;
    // In the order of rewardNodes, on which RollByFurniture relies to find the next place.
    for (const int node : rules_.rewardNodes)
        if (StateOf(node) != Gone) reels.push_back(FieldOf(node));
    std::vector<int> fillers = rules_.lastBonuses;
    while (reels.size() < ThanksGiving2021Config::FewestFields && !fillers.empty()) {
        const auto filler = fillers.begin() + chance_.Draw(int(fillers.size()));
        // An even number of fields puts the filler in front, an odd one at the end. From 3 fields,
        // the fourth comes last and the fifth first, so the places stay together in the middle.
        reels.insert(reels.size() % 2 == 0 ? reels.begin() : reels.end(), {.bonus = *filler});
        // Removed once drawn, so no filler appears twice. When they run out, the reels stay
        // shorter.
        fillers.erase(filler);
    }
    return reels;
}

std::vector<SlotField> SlotMachine::Renew(std::vector<SlotField> reels) const {
    for (SlotField& field : reels) {
        if (field.node == 0) continue;
        // One lost field means wholly new reels, with fillers drawn anew. Otherwise each field
        // keeps its position, and a place just won only changes to its bonus.
        if (StateOf(field.node) == Gone) return GenSlots();
        field = FieldOf(field.node);
    }
    return reels;
}

// ---- A turn ----

SlotMachine::Turn SlotMachine::Slot(const std::vector<SlotField>& reels) {
    const bool hasPlaces = !AreAll(Gone);
    // While places remain, the first turn of a day starts again from the base chance. Once all are
    // gone, the misses are carried into the next day.
    if (hasPlaces && CurDaySlotCount() == 0) saved_.SlotAccCount = 0;
    Turn turn;
    turn.hit = hasPlaces ? RollByFurniture(reels) : RollByPercent(reels);
    DebugUtil::Log("Slot hit ret {0}", turn.hit);
    // A miss still pays the least bonus. That field has no node, so Take below changes nothing for
    // it.
    turn.prize = turn.hit < 0 ? SlotField{.bonus = rules_.leastBonus} : reels[std::size_t(turn.hit)];
    // Noted before the milestone is chosen: if this turn wins a place, the present at the end of
    // the way must already be the next one.
    Take(turn.prize);
    // Read before the turn is counted: with 4 turns made, this is the fifth, and TakeMilestone
    // gets 5.
    const int before = CurDaySlotCount();
    Today().Count();
    if (before < rules_.progress2Count) turn.milestone = TakeMilestone(before + 1);
    return turn;
}

bool SlotMachine::Happens(float probability) {
    constexpr int steps = 1000;
    // Chances are rounded to thousandths: 0.25 hits on draws 0 to 249. From 1 upward it hits each
    // time, at 0 or below never.
    return chance_.Draw(steps) < std::lround(probability * steps);
}

bool SlotMachine::IsHit(float first, float growth) {
    // With a first chance of 0.2 and a growth of 0.1, the turn after three misses has 0.5.
    const float probability = first + growth * float(saved_.SlotAccCount);
    DebugUtil::Log("ThanksGiving Slot {0} times prob {1}", saved_.SlotAccCount + 1, probability);
    const bool isHit = Happens(probability) || DebugSwitches::DebugThanksGivingSlotHit;
    saved_.SlotAccCount = isHit ? 0 : saved_.SlotAccCount + 1;
    return isHit;
}

// A player's very first turn always hits. Fields that only fill the reels are never hit here.
int SlotMachine::RollByFurniture(const std::vector<SlotField>& reels) {
    // Nothing is noted for any place yet, so the player has won none.
    const bool isFirst = saved_.RoomNodesHitCounts.Count() == 0;
    if (!IsHit(rules_.baseHitProb, rules_.baseHitAccProb) && !isFirst) return -1;
    // IsHit counts a miss even when the first turn overrules it, so the count is cleared here too.
    saved_.SlotAccCount = 0;
    std::vector<int> bonuses;
    int next = -1;
    for (int i = 0; i < int(reels.size()); ++i) {
        // Fillers are skipped, while won places go to the bonuses and the first unwon one becomes
        // next.
        if (reels[i].node == 0) continue;
        if (!reels[i].IsFurniture())
            bonuses.push_back(i);
        else if (next < 0)
            next = i;
    }
    const auto isFurniture = [&] {
        const int wanted = DebugSwitches::DebugThanksGivingSlotToFur;
        // The switch forces a place with 1 and a bonus with 0; any other value leaves it to the
        // configured chance.
        return wanted == 1 || (wanted != 0 && Happens(rules_.hitProbFurniture));
    };
    // Without a bonus on the reels the place is the only choice, and without a place left a bonus
    // is. Only when both are there does chance decide between them.
    if (bonuses.empty() || (next >= 0 && isFurniture())) {
        DebugUtil::Log("slot useFurProb {0} use fur {1}", rules_.hitProbFurniture, next);
        return next;
    }
    const int bonus = bonuses[std::size_t(chance_.Draw(int(bonuses.size())))];
    DebugUtil::Log("slot useFurProb {0} use fallback at {1}", rules_.hitProbFurniture, bonus);
    return bonus;
}

int SlotMachine::RollByPercent(const std::vector<SlotField>& reels) {
    // Here fillers can be hit as well. The reels must not be empty, as one field is drawn from
    // them.
    return IsHit(rules_.finalBaseProb, rules_.finalAccProb) ? chance_.Draw(int(reels.size())) : -1;
}

void SlotMachine::Take(const SlotField& field) {
    // A field that still brought the place makes it Won, and one that brought the bonus makes it
    // Gone. Fields without a node leave no trace.
    if (field.node != 0) saved_.RoomNodesHitCounts.Set(field.node, field.IsFurniture() ? Won : Gone);
}

// ---- The day's way ----

// That way begins anew at midnight.
DailyLimit SlotMachine::Today() const {
    return {saved_.LastSlotTime, saved_.CurDaySlotCount, rules_.progress2Count, 0};
}

std::pair<int, int> SlotMachine::Milestones() const { return {rules_.progress1Count, rules_.progress2Count}; }

// Derived from what is left: a way of 10 turns with 6 left stands at 4.
int SlotMachine::CurDaySlotCount() const { return rules_.progress2Count - Today().Left(); }

SlotField SlotMachine::NextProgress1Prize() const {
    return {.bonus = AreAll(Won) ? rules_.fullProgressBonus1 : rules_.normalProgressBonus};
}

SlotField SlotMachine::NextProgress2Prize() const {
    const int next = NextNode();
    return next != 0 ? SlotField{.node = next} : SlotField{.bonus = rules_.fullProgressBonus2};
}

std::optional<SlotField> SlotMachine::TakeMilestone(int turnsToday) {
    // The first present is a bonus in either case and changes no place, so only the second one
    // goes through Take.
    if (turnsToday == rules_.progress1Count) return NextProgress1Prize();
    if (turnsToday != rules_.progress2Count) return {};
    const SlotField prize = NextProgress2Prize();
    Take(prize);
    return prize;
}
