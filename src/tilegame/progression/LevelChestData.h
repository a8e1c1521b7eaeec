#pragma once

#include <vector>

#include "storage/resources/ResData.h"

// A chest that a won level can bring, and what is in it.
struct LevelChestData {
    int id = 0;
    int chestRoom = 0;  // Where its furniture stands.
    std::vector<ResData> resources;
};
