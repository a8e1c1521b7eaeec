/*
 * Lists the variants of a level that are worth trying, each a full copy of its row. The seats
 * decide first: if other levels begin with this one, only the copies with their seats come back.
 * Otherwise the unchanged row leads, and one copy follows for each permitted lowering.
 */
#include "Deals.h"

#include <algorithm>
#include <set>
#include <utility>

// The seats of all levels that begin with a board of this level's group: blockers and treasure.
static std::set<std::pair<std::string, int>> SeatsAsFirstBoard(const LevelTable& table, int level) {
    // Being a set, it drops repeats: levels with the same blockers and treasure give one deal
    // together.
    std::set<std::pair<std::string, int>> seats;
    for (const LevelGroupJson& row : table.level_group) {
        const std::vector<int> levels = LevelGroupData(row).levels;
        if (std::find(levels.begin(), levels.end(), level) == levels.end()) continue;
        for (const HomeTileLevelConfig& other : table.level_config)
            if (other.firstStageLevelGroup == row.id) seats.emplace(other.blockBanner, other.bannerTreasure);
    }
    return seats;
}

std::vector<HomeTileLevelConfig> DealsOf(const LevelTable& table, const HomeTileLevelConfig& level) {
    std::vector<HomeTileLevelConfig> deals;
    for (const auto& [blockers, treasure] : SeatsAsFirstBoard(table, level.id)) {
        deals.push_back(level);
        deals.back().blockBanner = blockers;
        deals.back().bannerTreasure = treasure;
    }
    if (!deals.empty()) return deals;

    deals.push_back(level);
    if (const auto lowering = level.GetLowerParam(0))
        for (int times = 1; times <= lowering->max_lower_times; ++times) {
            deals.push_back(level);
            // Each step is counted from the level's own difficulty, not from the deal before.
            deals.back().difficulty = lowering->Lower(level.difficulty, times);
        }
    return deals;
}
