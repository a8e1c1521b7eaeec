#pragma once

#include <string>
#include <vector>

#include "storage/resources/ResData.h"

struct LevelChestJson;

enum class LevelChestType { DecoChest = 1, RandomChest = 2, NodeItemChest = 3 };

using LevelChestReward = ResData;  // Something that a chest has given.

// A chest that a won level can bring, and what is in it.
struct LevelChestData {
    int id = 0;
    LevelChestType type{};
    int fallback_chest = 0;  // The chest in its place, when its furniture is of no use; 0: none.
    std::string pic;
    int chestRoom = 0;  // Where its furniture stands.
    std::vector<ResData> resources;

    // Becomes the chest of this row. Where resources and amounts don't fit together, it stays empty, with an
    // error line.
    void Init(const LevelChestJson& row);
    // Opens it: amounts that are ranges are drawn anew.
    std::vector<LevelChestReward> GenReward() const;
};
