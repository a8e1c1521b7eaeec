/*
 * Spreads the short tables of level groups and chests out to a row for each win and compares the
 * rows, joined into one string, with what is expected. Both tests use the same levels, since a
 * chest has to keep clear of the treasures in them.
 */
#include "packer/Wins.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <string>

namespace packer {

// Levels one to three, then two and three again and again; the second one has a treasure.
static constexpr const char* levels = R"({
    "level_config": [{"id": 1}, {"id": 2, "bannerTreasure": 1}, {"id": 3}],
    "level_group": [{"id": 1, "groupLevel": "1#3"}, {"id": 2, "groupLevel": "2#3"}],
    "level_count": [{"levelCount": 1, "level_group": 1}, {"levelCount": 4, "level_group": 2, "gotoGroup": "1"},
                    {"levelCount": 9, "level_group": 2}]})";

TEST(WinsTest, EachWinHasItsGroup) {
    std::string groups;
    int win = 0;
    const auto table = nlohmann::json::parse(WithEachWin(levels));
    for (const auto& row : table["level_count"]) {
        EXPECT_EQ(row["levelCount"], ++win);
        groups += std::to_string(row["level_group"].get<int>()) + (row.contains("gotoGroup") ? "+" : "");
    }
    // A group holds until the next row's levelCount: wins 1 to 3 have group 1, wins 4 to 8 group 2
    // with its gotoGroup, shown as "+", and win 9 group 2 without it.
    EXPECT_EQ(groups, "1112+2+2+2+2+2");
}

TEST(WinsTest, AChestWaitsWhereThereIsNoTreasureAndNeverForGood) {
    const auto chests = [](const std::string& lines) {
        std::string all;
        const std::string home = R"({"levelcount2chest": [)" + lines + "]}";
        const auto table = nlohmann::json::parse(WithEachChest(home, levels));
        for (const auto& row : table["levelcount2chest"])
            all += std::to_string(row["levelChestID"].get<int>());
        return all;
    };
    // Treasures at 2, 4, 6 and 8.
    EXPECT_EQ(chests(R"({"levelCount": 3, "levelChestID": 7, "every": 2})"), "007070700");
    // Chest 7 is due at wins 1 and 3, chest 8 takes win 5, and 7 goes on at win 7.
    EXPECT_EQ(
        chests(R"({"levelCount": 1, "levelChestID": 7, "every": 2}, {"levelCount": 5, "levelChestID": 8})"),
        "707080700");
    // Win 2 has a treasure, so the chest comes at win 3. The ninth and last row stays empty in all
    // three cases.
    EXPECT_EQ(chests(R"({"levelCount": 2, "levelChestID": 7, "every": 6})"), "007000000");
}

}  // namespace packer
