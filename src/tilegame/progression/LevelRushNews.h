#pragma once

#include <vector>

#include "storage/resources/ResData.h"
#include "tilegame/progression/formats/LevelOffers.h"

// How far a level rush has come since the player last looked, and what that has brought him. All of it is his
// already, and the rush may be over by now: that's why its row is a copy.
struct LevelRushNews {
    LevelRushDataJson rush;
    int from = 0, to = 0;          // Wins.
    std::vector<ResData> rewards;  // One for each phase that has ended in between.
};
