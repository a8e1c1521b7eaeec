/*
 * Tests where TableManager finds a table: in the TestConfig folder of the player if the file is
 * there, otherwise among the game's own files for the location.
 */
#include "util/TableManager.h"

#include <filesystem>
#include <fstream>

#include "engine/system/Program.h"
#include "support/World.h"

namespace {

struct Chair {
    int id = 0;
    std::string colour;
    int GetID() const { return id; }
    FIELDS(Chair, id, colour)
};

using TableManagerTest = WorldTest;

TEST_F(TableManagerTest, ATestersTableComesFirst) {
    files["home/chair"] = R"([{"id": 1, "colour": "red"}, {"id": 2, "colour": "blue"}])";
    const std::filesystem::path player = testing::TempDir() + "tables";
    Program::SetFolders(player, Program::Started().content);
    auto& tables = TableManager::Instance();
    // Sets the location for the calls that name none. ChairTable and TableChair both lead to the
    // file "chair".
    tables.InitLocation("home");
    EXPECT_FALSE(tables.CheckDebugConfigDirExists());
    EXPECT_EQ(tables.GetTableByID<Chair>("ChairTable", 2).value_or(Chair()).colour, "blue");
    EXPECT_FALSE(tables.GetTableByID<Chair>("ChairTable", 3));
    EXPECT_TRUE(tables.GetTable<Chair>("SofaTable").empty());
    EXPECT_EQ(tables.GetTable<Chair>("TableChair", "home").size(), 2u);
    // An unknown table or location gives an empty list.
    EXPECT_TRUE(tables.GetTable<Chair>("Chair", "garden").empty());

    create_directories(player / "TestConfig");
    EXPECT_EQ(tables.GetTable<Chair>("ChairTable").size(), 2u) << "the folder has no such file";
    std::ofstream(player / "TestConfig/chair.json") << R"({"v": [{"id": 2, "colour": "green"}]})";
    // The same table was read just before with two rows, so the new file must be noticed. It
    // replaces the game's table as a whole: one row, not a mixture. The rows may also lie under
    // "v".
    EXPECT_EQ(tables.GetTable<Chair>("ChairTable").size(), 1u);
    EXPECT_EQ(tables.GetTableByID<Chair>("ChairTable", 2).value_or(Chair()).colour, "green");
    remove_all(player);
}

}  // namespace
