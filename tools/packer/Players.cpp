/*
 * Splits table lines that list several players into one row for each pair of platform and group.
 */
#include "Players.h"

#include <nlohmann/json.hpp>

namespace packer {

using Rows = nlohmann::ordered_json;

static Rows Unfold(const Rows& lines, const char* column) {
    Rows all = Rows::array();
    for (const Rows& line : lines) {
        const auto players = line.find(column);
        // A single value or a missing column keeps its line as it is; an empty list leaves no row.
        if (players == line.end() || !players->is_array()) {
            all.push_back(line);
            continue;
        }
        for (const Rows& player : *players) {
            all.push_back(line);
            all.back()[column] = player;
        }
    }
    return all;
}

std::string WithEachPlayer(const std::string& adTable) {
    Rows table = Rows::parse(adTable);
    // Platforms [200, 700] and groups [101, 201] give four rows: 200/101, 200/201, 700/101,
    // 700/201.
    for (const char* section : {"common", "control"})
        if (table.contains(section)) table[section] = Unfold(Unfold(table[section], "platform"), "userGroup");
    return table.dump();
}

}  // namespace packer
