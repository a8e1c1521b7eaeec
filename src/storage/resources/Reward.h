#pragma once

#include "storage/resources/ResData.h"

// Exactly so much of a resource.
inline ResData RewardOf(int resource, int amount) {
    ResData reward{.id = resource};
    reward.num.min = reward.num.max = amount;
    return reward;
}
