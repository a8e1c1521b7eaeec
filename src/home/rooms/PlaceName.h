#pragma once

#include <string>

// What a place of a room is called, in the player's language: "Sofa". Empty for an unknown one.
std::string PlaceName(int nodeId);
