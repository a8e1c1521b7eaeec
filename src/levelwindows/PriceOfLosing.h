#pragma once

#include <string>

// What a player loses who gives up the level being played; of several things the one that he'd miss most.
struct PriceOfLosing {
    std::string group;  // The part of the window "UIExit" that shows it.
    std::string text;   // "Without a win, the chest and your last energy are gone."

    static PriceOfLosing Now();
};
