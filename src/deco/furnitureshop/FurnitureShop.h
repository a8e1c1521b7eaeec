#pragma once

#include <vector>

#include "storage/resources/ItemData.h"

struct Delivery;

// A place of a room that the player pays for, and what comes with it.
struct FurnitureSale {
    int roomId = 0, nodeId = 0;
    std::vector<ItemData> extras;

    // How the store delivers it.
    Delivery ToDelivery() const;
};

// Sells places of a room for money. They are extras: no room needs them.
class FurnitureShop {
public:
    // Whether the room on screen has something left for the player. His first weeks are free of it.
    static bool IsOpen();
    // Opens the place and adds the extras, in whatever room he is, and on the title.
    static void Deliver(const FurnitureSale& sale);
    // The makers hear what players want to buy, and what they pay for.
    static void Report(const FurnitureSale& sale, bool isPaid);
};
