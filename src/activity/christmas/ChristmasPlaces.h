#pragma once

#include <vector>

class StorageActivityChristmas2021;
struct Christmas2021Config;

// The places of the cabin, and how far the player is with each of them. A place is won with one, two or three
// levels; it keeps those that it has begun with, and no two places have the same.
class ChristmasPlaces {
public:
    ChristmasPlaces(const Christmas2021Config& rules, StorageActivityChristmas2021& saved)
        : rules_(rules), saved_(saved) {}

    // In the order in which they are shown.
    std::vector<int> All() const;
    int LevelsOf(int place) const;  // 0: it isn't among them.
    int WonLevels(int place) const;
    // Whether nothing is left but to put it up.
    bool IsWon(int place) const;
    // The level that comes next there; 0 when none does.
    int NextLevel(int place) const;

    // Gives a place its levels when it has none yet. False when there are none for it.
    bool Begin(int place);
    void Win(int place);

private:
    std::vector<int> Levels(int place) const;
    bool IsTaken(int levels) const;

    const Christmas2021Config& rules_;
    StorageActivityChristmas2021& saved_;
};
