#pragma once

#include "engine/system/Pending.h"

// One room of the home with its furniture.
class Room {
public:
    int roomId = 0;
    int GetFinishedNodeCount() const { return Pending("Room::GetFinishedNodeCount", 0); }
    bool HasFurnitureShop() const { return Pending("Room::HasFurnitureShop", false); }
    // Some rooms have an upper layer: back to the lower one, and whether something can be furnished there.
    void ResetHostLayer() { Pending("Room::ResetHostLayer"); }
    bool HasUnlockedNodesAtLayer(int layer) const { return Pending("Room::HasUnlockedNodesAtLayer", false); }
    // Looks anew at those parts that depend on other places of the room.
    void CheckNodePartAlong() { Pending("Room::CheckNodePartAlong"); }
    // Nobody is in the room any more that he was in.
    static void OutStatus() { Pending("Room::OutStatus"); }
};
