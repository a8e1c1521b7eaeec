#pragma once

#include <string>
#include <string_view>

// What the support writes, as a label shows it.
struct SupportText {
    // Web addresses become links, as they stand; nothing else in it means anything to the game.
    static std::string WithLinks(std::string_view reply);
};
