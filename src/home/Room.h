#pragma once

#include "engine/system/Pending.h"

// One room of the home with its furniture.
class Room {
public:
    int roomId = 0;
    // Looks anew at those parts that depend on other places of the room.
    void CheckNodePartAlong() { Pending("Room::CheckNodePartAlong"); }
    // Nobody is in the room any more that he was in.
    static void OutStatus() { Pending("Room::OutStatus"); }
};
