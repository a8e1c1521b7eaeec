#pragma once

#include <string>

// The tips of the loading screen.
class GameTextUtils {
public:
    // Looks them up in all languages.
    static void PickupLocale();
    // One of them in the current language; empty before they were looked up.
    static std::string GetRandomTip();
};
