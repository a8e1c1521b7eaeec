#pragma once

#include <vector>

#include "storage/resources/ItemData.h"

// A place of a room that the player has paid for, and what comes with it.
struct FurnitureSale {
    int roomId = 0, nodeId = 0;
    std::vector<ItemData> extras;
};

// Sells places of a room for money. They are extras: no room needs them.
class FurnitureShop {
public:
    // Whether the room on screen has something left for the player. His first weeks are free of it.
    static bool IsOpen();
    // Opens the place and adds the extras, in whatever room he is, and on the title.
    static void Deliver(const FurnitureSale& sale);
};
