#pragma once

#include <string>

// Small texts that the game chooses by itself.
class GameTextUtils {
public:
    // A tip for the loading screen; empty when there are none.
    static std::string GetRandomTip();
};
