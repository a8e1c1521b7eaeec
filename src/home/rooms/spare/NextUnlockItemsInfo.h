#pragma once

#include <string>
#include <vector>

#include "engine/draw/Sprite.h"

// What the player's next level opens for him: its number, and the pieces with their icons.
struct NextUnlockItemsInfo {
    int nextTovelingLevel = 0;
    std::vector<SpriteName> itemIcons;
    std::vector<std::string> itemIds;
};
