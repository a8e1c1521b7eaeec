/*
 * Draws a prize by laying the counts of a pool end to end and seeing into which entry a random
 * number falls, while places of the room are handed out in the order of the pool.
 */
#include "activity/easter/EggPool.h"

#include <algorithm>

#include "util/DebugSwitches.h"
#include "util/formats/RandomSource.h"

static bool IsNode(const EggPoolEntry& entry) {
    return entry.reward.rtype == Easter2022EggReward::RewardType::Node;
}

int CountPrizes(const EggPool& pool) {
    int count = 0;
    for (const EggPoolEntry& entry : pool) count += entry.left;
    return count;
}

Easter2022EggReward DrawPrize(const EggPool& pool, RandomSource& chance) {
    int hit = chance.Draw(CountPrizes(pool));
    // With 2, 0 and 3 left, a hit of 2 becomes 0, stays 0 and then falls to -3, so the third entry
    // is drawn and a used-up one can't be.
    const auto drawn =
        std::ranges::find_if(pool, [&](const EggPoolEntry& entry) { return (hit -= entry.left) < 0; });
    const auto place =
        std::ranges::find_if(pool, [](const EggPoolEntry& entry) { return IsNode(entry) && entry.left > 0; });
    const bool isPlace = IsNode(*drawn) || DebugSwitches::DebugThanksGivingSlotToFur == 1;
    return isPlace && place != pool.end() ? place->reward : drawn->reward;
}
