#pragma once

#include <vector>

class RandomSource;

// Something that is found in an egg.
struct Easter2022EggReward {
    enum class RewardType { Resource = 0, Effect = 1, Node = 2 };
    RewardType rtype = RewardType::Resource;
    int id = 0;  // The number of the bonus, or of the place in the room.
    int num = 1;
    bool operator==(const Easter2022EggReward&) const = default;
};

// What the eggs hold, and how much of each is left.
struct EggPoolEntry {
    Easter2022EggReward reward;
    int left = 0;
};
using EggPool = std::vector<EggPoolEntry>;

int CountPrizes(const EggPool& pool);
// What is in the next egg. Each prize that is left has the same chance, only the places of the room come in
// their order, whichever was hit. The pool isn't empty.
Easter2022EggReward DrawPrize(const EggPool& pool, RandomSource& chance);
