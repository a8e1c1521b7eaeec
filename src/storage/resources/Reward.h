#pragma once

#include <vector>

#include "storage/resources/ItemData.h"
#include "storage/resources/ResData.h"

// Exactly so much of a resource.
inline ResData RewardOf(int resource, int amount) {
    ResData reward{.id = resource};
    reward.num.min = reward.num.max = amount;
    return reward;
}

inline std::vector<ResData> RewardsOf(const std::vector<ItemData>& goods) {
    std::vector<ResData> rewards;
    for (const ItemData& item : goods) rewards.push_back(RewardOf(int(item.id), item.count));
    return rewards;
}
