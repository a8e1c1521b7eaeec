#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

// Whoever has all of his energy gets nothing for more of it. What a server sends, and what was paid for, may
// come at any moment, so it becomes time in which levels cost none, and that adds up: seconds, as long as one
// plays with so much energy.
constexpr int EnergyAsTime(int energy) {
    constexpr std::int64_t secondsForOne = 300, most = std::numeric_limits<int>::max();
    return int(std::min(energy * secondsForOne, most));
}
