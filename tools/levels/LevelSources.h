#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "tilegame/progression/formats/LevelTable.h"
#include "tilegame/progression/formats/M3LevelLayout.h"

// The levels as they are written in the folder of sources, for tools and tests. The game reads the pack.
struct LevelSources {
    std::filesystem::path folder;
    LevelTable table;
    std::map<int, std::shared_ptr<const M3LevelLayout>> layouts;  // By their numbers.
    std::map<std::string, int> shapes;                            // These numbers, by what the boards show.

    // Throws, with the name of the file, when one of them is wrong.
    static LevelSources Read(const std::filesystem::path& content);

    // For each level the numbers of its tiles, in an order that wins it. They lie beside the sources, so that
    // every board is known to be winnable.
    using TapsOfLevels = std::map<int, std::vector<int>>;
    TapsOfLevels AllTaps() const;
    void KeepTaps(const TapsOfLevels& taps) const;
    // Those of one level; empty when there are none.
    std::vector<int> Taps(int level) const;
};
