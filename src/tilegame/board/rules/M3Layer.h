#pragma once

#include <vector>

#include "tilegame/board/rules/M3Item.h"

// One layer of the board with its tiles.
struct M3Layer {
    int order = 1;  // 1 is the lowest.
    std::vector<M3Item> items;
};
