#pragma once

#include <string>

// What it costs to lose the level being played, for whoever is about to give it up: "You'd lose the energy
// for this level."
std::string PriceOfLosing();
