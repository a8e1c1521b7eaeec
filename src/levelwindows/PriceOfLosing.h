#pragma once

#include <string>

// What a player loses who gives up the level being played; of several things the one that he'd miss most.
enum class Loss { Nothing, Energy, Treasure, Chest, Shells, Bell };
Loss WorstLoss();

// All of it in a sentence: "Without a win, the chest and your last energy are gone."
std::string PriceOfLosing();
