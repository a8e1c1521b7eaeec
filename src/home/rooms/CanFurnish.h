#pragma once

#include <string>

// Whether the player would find something that he wins when he comes home: its room is open, and all that its
// place comes after stands there. It is a place of the room, or a piece for one: "400113_red".
bool CanFurnish(int roomId, int nodeId);
bool CanFurnish(int roomId, const std::string& itemId);
