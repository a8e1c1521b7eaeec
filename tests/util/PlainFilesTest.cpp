/*
 * Runs the file helpers against a real folder on disk: listing, emptying, writing, reading and
 * loading. The fixture builds the same small tree before each test and removes it afterwards, so a
 * test may delete what it likes. Logged errors are taken with Errors() or Forgive() right after
 * the calls that cause them.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "assets/spare/myHelp.h"
#include "engine/system/Program.h"
#include "support/Global.h"
#include "support/World.h"
#include "util/Utils.h"
#include "util/spare/ColorUtils.h"

namespace fs = std::filesystem;

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class PlainFilesTest : public WorldTest {
protected:
    PlainFilesTest() {
        fs::create_directories(folder / "a/deep");
        // Each file holds its own path, so a loaded text tells which file was read. The .DS_Store
        // and .meta files are there to be left out of the listing.
        for (const char* name : {"a/deep/note.txt", "a/z.txt", "note.txt", ".DS_Store", "a/z.txt.meta"})
            std::ofstream(folder / name) << name;
    }
    ~PlainFilesTest() override { fs::remove_all(folder); }

    const fs::path folder = fs::temp_directory_path() / ("files" + std::to_string(getpid()));
};

TEST_F(PlainFilesTest, TheNearestFileOfANameIsFound) {
    // The link leads back to the top, so a search that followed it would go round in circles.
    // Files come nearest first, which puts note.txt before a/deep/note.txt.
    fs::create_directory_symlink(folder, folder / "a/back");
    EXPECT_THAT(myHelp::GetAllFile(folder),
                ElementsAre(folder / "note.txt", folder / "a/z.txt", folder / "a/deep/note.txt"));
    EXPECT_EQ(myHelp::FindAndGetFilePath("note.txt", folder), folder / "note.txt");
    EXPECT_EQ(myHelp::FindAndGetFilePath("lost.txt", folder), "");
    EXPECT_THAT(myHelp::GetAllDirectory(folder), ElementsAre(folder / "a"));
    EXPECT_EQ(Errors(), "");
    EXPECT_THAT(myHelp::GetAllFile(folder / "lost"), IsEmpty());
    Forgive(HasSubstr("no such folder"));
}

TEST_F(PlainFilesTest, FoldersAreEmptiedAndStay) {
    const fs::path other = folder / "a/deep";
    EXPECT_TRUE(ColorUtils::DeleteAllFile(folder));
    EXPECT_TRUE(fs::is_directory(other));
    EXPECT_FALSE(fs::exists(folder / ".DS_Store"));
    EXPECT_FALSE(ColorUtils::DeleteAllFile(folder / "lost"));
    myHelp::DelectDir(folder);
    EXPECT_TRUE(fs::is_empty(folder));
}

struct Mat {
    int id = 1;
    std::string colour = "red";
    FIELDS(Mat, id, colour)
};

TEST_F(PlainFilesTest, TextsAreWrittenAndRead) {
    // The missing folder is made, the name is written in small letters and the text gets a closing
    // line end.
    myHelp::CreateFile(folder / "new", "Version.TXT", "1.0\r\nbeta");
    EXPECT_EQ(ColorUtils::ReadByte(folder / "new/version.txt"), "1.0\r\nbeta\n");
    EXPECT_EQ(myHelp::ReadTxt(folder / "new/version.txt"), "1.0beta");
    EXPECT_FALSE(ColorUtils::ReadByte(folder / "lost"));
    EXPECT_FALSE(ColorUtils::ReadByte(folder)) << "a folder is no file";
    Mat mat;
    myHelp::SetJsonStrToObj("", mat);
    // A null keeps what the member had: id becomes 5 and colour stays red, hence "5red".
    myHelp::SetJsonStrToObj(R"({"id": 5, "colour": null})", mat);
    EXPECT_EQ(std::to_string(mat.id) + mat.colour, "5red");
    EXPECT_EQ(myHelp::SplitString("room_12_sofa", 1), "12");
    EXPECT_EQ(myHelp::StrToInt("-12"), -12);
}

TEST_F(PlainFilesTest, TheGamesOwnAreNamedFromItsPackOn) {
    Program::SetFolders(folder, folder / "a");
    EXPECT_EQ(myHelp::GetAssetRelativePathFormFullPath((folder / "a").string() + "\\deep\\note.txt"),
              "deep/note.txt");
    // The folder "ab" starts with the letters of the content folder "a" but is another one, so its
    // path comes back whole.
    EXPECT_EQ(myHelp::GetAssetRelativePathFormFullPath(folder / "ab/note.txt"), folder / "ab/note.txt");
}

TEST_F(PlainFilesTest, OnlyFilesOfThePlayersFolderAreLoaded) {
    Routines routines;
    Program::SetFolders(folder / "a", Program::Started().content);
    const auto load = [](const std::string& address) {
        Utils::WWWLoadText(address,
                           [](bool ok, const std::string& text) { Recorder::Say(ok ? text : "none"); });
        Frame();
        Frame();
        return Recorder::Said();
    };
    EXPECT_EQ(load("z.txt"), "a/z.txt");
    EXPECT_EQ(load("lost.txt"), "none");
    EXPECT_EQ(Errors(), "");
    // This file exists, so "none" comes from the check of the folder, which also logs; a file that
    // is merely missing logs nothing.
    EXPECT_EQ(load("../note.txt"), "none");
    Forgive(HasSubstr("only files of the player's folder"));
}

}  // namespace
