#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <vector>

#include "tilegame/progression/formats/LevelTable.h"
#include "tilegame/progression/formats/M3LevelLayout.h"

// The levels as they are written in the folder of sources, for tools and tests. The game reads the pack.
struct LevelSources {
    std::filesystem::path folder;
    LevelTable table;
    std::map<int, std::shared_ptr<const M3LevelLayout>> layouts;  // By their numbers.

    // Throws, with the name of the file, when one of them is wrong.
    static LevelSources Read(const std::filesystem::path& content);

    // The numbers of the tiles in an order that wins the level. It lies beside the sources, so that every
    // board is known to be winnable; empty when there is none yet.
    std::vector<int> Taps(int level) const;
    void KeepTaps(int level, const std::vector<int>& taps) const;
};
