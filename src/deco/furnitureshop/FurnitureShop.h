#pragma once

#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "storage/resources/ResData.h"

class SceneObject;
struct Delivery;

// A place of a room that the player pays for, and what comes with it.
struct FurnitureSale {
    int roomId = 0, nodeId = 0;
    std::vector<ResData> extras;
    std::string product;  // What it is in the store. A payment that arrives needs no more.

    // How the store delivers it, and what it costs there.
    Delivery ToDelivery() const;
    std::string Price() const;
    // Puts picture and extras on a card that offers it: "IconGroup/Mask/Icon" and "MiddleGroup/ContentItem".
    void ShowOn(const SceneObject& card) const;
};

// Sells places of a room for money. They are extras: no room needs them.
class FurnitureShop {
public:
    // Whether the room on screen has something left for the player. His first weeks are free of it.
    static bool IsOpen();
    // Asks the store for it. The callback runs when the player has it.
    static void Buy(const FurnitureSale& sale, Callback<> bought);
    // Gives the place and the extras, in whatever room the player is, and on the title. Answers what has come
    // of the extras.
    static std::vector<ResData> Deliver(const FurnitureSale& sale);
    // The makers hear what players want to buy, and what they pay for.
    static void Report(const FurnitureSale& sale, bool isPaid);
};
