/*
 * Checks which resource names are let through and where the text of a resource comes from. The
 * first test runs a table of names through the pure path check. The second builds a small folder
 * on disk, reads through it, then adds an entry to the fixture's files and reads again. The folder
 * must be set before the first read.
 */
#include "engine/data/Resources.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

#include "support/World.h"

namespace {

using ResourcesTest = WorldTest;

// Only a whole part of one or two dots is refused, so "..a/b.." passes while "a/.." does not. The
// length given for the last name keeps its zero byte, which would otherwise end the string after
// "a".
TEST_F(ResourcesTest, NamesFromOutsideStayInTheirFolder) {
    const struct {
        std::string path;
        bool isSafe;
    } cases[] = {
        {"Configs/Home/globaldata", true},
        {"a", true},
        {"A B/c.1", true},
        {"..a/b..", true},
        {"", false},
        {"/etc/x", false},
        {"a//b", false},
        {"a/", false},
        {"../a", false},
        {"a/../b", false},
        {"a/..", false},
        {"./a", false},
        {"a\\..\\b", false},
        {"C:\\a", false},
        {std::string("a\0b", 3), false},
    };
    for (const auto& [path, isSafe] : cases) EXPECT_EQ(Resources::IsSafePath(path), isSafe) << path;
}

TEST_F(ResourcesTest, AsksTheSourceFirstAndNeverLeavesTheFolder) {
    // The process number keeps test runs at the same time out of each other's folders.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("resources-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "pack/Configs");
    std::ofstream(folder / "pack/Configs/a.json") << "[1]";
    std::ofstream(folder / "outside.json") << "secret";
    Resources::SetFolder(folder / "pack");

    EXPECT_EQ(Resources::Read("Configs/a", ResourceKind::Table), "[1]");
    EXPECT_FALSE(Resources::Read("Configs/b", ResourceKind::Table));
    EXPECT_FALSE(Resources::Read("Configs", ResourceKind::Picture)) << "a folder is no resource";
    EXPECT_EQ(Errors(), "") << "what is missing is the caller's to judge";
    // outside.json does exist one level above the folder, so an empty result can only come from
    // refusing the name. Unlike a missing resource, this leaves an error.
    EXPECT_FALSE(Resources::Read("../outside", ResourceKind::Table));
    Forgive(testing::HasSubstr("../outside"));

    files["Configs/b"] = "bundled";
    EXPECT_EQ(Resources::Read("Configs/b", ResourceKind::Table), "bundled");
    EXPECT_TRUE(Resources::Exists("Configs/b", ResourceKind::Table));
    EXPECT_EQ(Resources::Read("Configs/a", ResourceKind::Table), "[1]");
    std::filesystem::remove_all(folder);
}

}  // namespace
