/*
 * Expands the short lists of two JSON tables into a row for each win. WithEachChest first fills up
 * the level table through WithEachWin, since WinsWithTreasure counts a player's progress by rows,
 * then moves chests off the wins with treasure. Where the list to expand is missing, the text
 * comes back as it was.
 */
#include "Wins.h"

#include <cstddef>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <vector>

#include "engine/data/Json.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "util/formats/ColumnText.h"

namespace packer {

using Rows = nlohmann::ordered_json;

// A row that says something else is left to the table's own check.
static int NumberIn(const Rows& row, const char* column) {
    const auto found = row.find(column);
    return found != row.end() && found->is_number_integer() ? found->get<int>() : 0;
}

std::string WithEachWin(const std::string& levelTable) {
    Rows table = Rows::parse(levelTable), all = Rows::array();
    if (!table.contains("level_count")) return levelTable;
    for (const Rows& row : table["level_count"]) {
        // Rows for 1 and 4 become 1, 2, 3 and 4, with 2 and 3 copied from 1. Nothing is added
        // before the first row or after the last.
        while (!all.empty() && NumberIn(all.back(), "levelCount") + 1 < NumberIn(row, "levelCount")) {
            Rows next = all.back();
            next["levelCount"] = NumberIn(next, "levelCount") + 1;
            all.push_back(std::move(next));
        }
        all.push_back(row);
    }
    table["level_count"] = std::move(all);
    return table.dump();
}

// Where somebody who never leaves the main stream meets a treasure.
static std::set<int> WinsWithTreasure(const LevelTable& table) {
    std::set<int> treasures, wins;
    for (const HomeTileLevelConfig& level : table.level_config)
        if (level.bannerTreasure > 0) treasures.insert(level.id);
    std::map<int, LevelGroupData> groups;
    for (const LevelGroupJson& group : table.level_group)
        FaultOf([&] { groups.emplace(group.id, group); });  // A faulty one is named by the table's own check.

    std::map<int, std::size_t> places;  // How far the player is in each group.
    for (const LevelCountDataJson& count : table.level_count) {
        const auto group = groups.find(count.LevelGroup(0));
        if (group == groups.end() || group->second.levels.empty()) continue;
        const std::vector<int>& levels = group->second.levels;
        // Each row moves its group on by one level, and a group starts over at its end: with three
        // levels, the fourth win meets the first again.
        if (treasures.contains(levels[places[group->first]++ % levels.size()])) wins.insert(count.levelCount);
    }
    return wins;
}

std::string WithEachChest(const std::string& homeTable, const std::string& levelTable) {
    Rows home = Rows::parse(homeTable);
    const auto levels = Json::Read<LevelTable>(WithEachWin(levelTable));
    if (!home.contains("levelcount2chest") || levels.level_count.empty()) return homeTable;

    const int last = levels.level_count.back().levelCount;
    std::map<int, int> due, chests;
    for (const Rows& line : home["levelcount2chest"]) {
        const int every = NumberIn(line, "every");
        // From 5 with "every" 10 and a last win of 30 this gives 5, 15 and 25.
        for (int win = NumberIn(line, "levelCount"); win < last; win += every) {
            due[win] = NumberIn(line, "levelChestID");
            // Such a line counts once; steps of 0 would never end.
            if (every < 1) break;
        }
    }
    const std::set<int> treasures = WinsWithTreasure(levels);
    // Wins come in ascending order and `emplace` keeps what is there, so a chest moved from 5 to 6
    // displaces one planned for 6.
    for (const auto& [planned, chest] : due) {
        int win = planned;
        while (treasures.contains(win)) ++win;
        if (win < last) chests.emplace(win, chest);
    }
    Rows all = Rows::array();
    // A win without a chest gets a row too, with 0 from `chests[win]`.
    for (int win = 1; win <= last; ++win) all.push_back({{"levelCount", win}, {"levelChestID", chests[win]}});
    home["levelcount2chest"] = std::move(all);
    return home.dump();
}

}  // namespace packer
