/*
 * Makes ResData for exact amounts and for places in rooms, so that callers needn't fill in the
 * kind themselves.
 */
#pragma once

#include <vector>

#include "storage/resources/ItemData.h"
#include "storage/resources/ResData.h"

// Exactly so much of a resource, or of a set's tiles.
inline ResData RewardOf(int id, int amount) {
    // The number alone decides: 100000 is still a resource, 100001 is a set of tiles.
    ResData reward{.id = id,
                   .kind = id < ResData::FirstTiles ? ResData::Kind::Resource : ResData::Kind::Tiles};
    // With equal ends Num gives the amount without a draw.
    reward.num.min = reward.num.max = amount;
    return reward;
}
inline ResData RewardOf(ResourceId resource, int amount) { return RewardOf(int(resource), amount); }

inline ResData PlaceIn(int room, int place) {
    return {.id = place, .kind = ResData::Kind::Place, .room = room};
}

inline std::vector<ResData> RewardsOf(const std::vector<ItemData>& goods) {
    std::vector<ResData> rewards;
    for (const ItemData& item : goods) rewards.push_back(RewardOf(item.id, item.count));
    return rewards;
}
