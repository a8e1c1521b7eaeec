#pragma once

#include <vector>

#include "tilegame/progression/formats/LevelTable.h"

// Every deal of a level that a player can meet, each as a row of its own: first as the level stands, then
// with fewer and fewer kinds, for those who keep losing it. A first board lends itself to several levels, so
// it is dealt with what sits in the seats of each of them.
std::vector<HomeTileLevelConfig> DealsOf(const LevelTable& table, const HomeTileLevelConfig& level);
