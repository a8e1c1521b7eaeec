/*
 * Pins down how paths are split and how folders are searched, copied and deleted. The first test
 * works on text almost throughout; the second builds a small tree in the player's data folder and
 * runs the functions on it in turn, so its later steps rely on what the earlier ones left.
 */
#include "assets/FilePathTools.h"

#include <gmock/gmock.h>

#include "assets/spare/CommonResUtils.h"
#include "support/PackedWorld.h"

namespace fs = std::filesystem;

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

using FilePathToolsTest = PackedWorldTest;

TEST_F(FilePathToolsTest, PathsFallApartAtTheirSlashes) {
    // Only the last slash and the last dot count: "sofa.tar.gz" ends in ".gz", and the dot in
    // "v1.2" is no ending. For "/top.txt" the folder is empty, and only the form with the slash
    // tells it from "alone".
    const struct {
        const char *path, *folder, *folderWithSlash, *name, *ending;
    } cases[] = {
        {"ui/v1.2/sofa.tar.gz", "ui/v1.2", "ui/v1.2/", "sofa.tar.gz", ".gz"},
        {"alone", "", "", "alone", ""},
        {"/top.txt", "", "/", "top.txt", ".txt"},
        {"folder/", "folder", "folder/", "", ""},
        {"家/ソファ.png", "家", "家/", "ソファ.png", ".png"},
        {"", "", "", "", ""},
    };
    for (const auto& [path, folder, folderWithSlash, name, ending] : cases) {
        EXPECT_EQ(FilePathTools::GetDirectoryName(path), folder);
        EXPECT_EQ(FilePathTools::GetDirectoryPath(path), folderWithSlash);
        EXPECT_EQ(FilePathTools::GetFileName(path), name);
        EXPECT_EQ(FilePathTools::GetFileExtension(name), ending);
    }
    // The result has one slash at its end, except that an empty path stays empty and doesn't
    // become the root.
    for (const auto& [path, folder] :
         {std::pair("ui\\home", "ui/home/"), std::pair("ui/home/", "ui/home/"), std::pair("", "")})
        EXPECT_EQ(FilePathTools::NormalizeDirectory(path), folder);
    EXPECT_EQ(FilePathTools::ReplaceFirst("a/b/a", "a", "c"), "c/b/a");
    EXPECT_EQ(FilePathTools::ReplaceFirst("a/b/a", "d", "c"), "a/b/a");
    EXPECT_EQ(FilePathTools::GetRelativePath(Packed("ui.ab").string()), "Assets/android/ui.ab");
}

TEST_F(FilePathToolsTest, FoldersAreSearchedCopiedAndDeleted) {
    const std::string home = data / "home", copy = data / "copy";
    // Each file holds its own name as text, so a copy can be recognized by its content.
    for (const char* file : {"Rooms/Blue/sofa.png", "Rooms/Blue/sofa.png.meta", "Rooms/lamp.PNG", "door.png"})
        WriteWhole(fs::path(home) / file, file);
    // Without a pattern the ".meta" file is left out, and the files of subfolders come before
    // those of the folder itself.
    EXPECT_THAT(FilePathTools::GetFiles(home),
                ElementsAre(home + "/Rooms/Blue/sofa.png", home + "/Rooms/lamp.PNG", home + "/door.png"));
    // Patterns ignore case, so "lamp.PNG" fits too. The last argument says whether subfolders are
    // searched, and no order is expected here.
    EXPECT_THAT(
        FilePathTools::GetFiles(home, R"(^.*\.png$)", true),
        UnorderedElementsAre(home + "/Rooms/Blue/sofa.png", home + "/Rooms/lamp.PNG", home + "/door.png"));
    EXPECT_THAT(FilePathTools::GetFiles(home, "lamp", false), IsEmpty());
    // This pattern is held against the folder's name alone, while GetDirectoriesEx below holds it
    // against the whole path.
    EXPECT_THAT(FilePathTools::GetDirectories(home, "^blue$", true), ElementsAre(home + "/Rooms/Blue"));
    EXPECT_THAT(FilePathTools::GetDirectories(home, "^blue$", false), IsEmpty());
    EXPECT_THAT(FilePathTools::GetDirectoriesEx(home, "^/.*/rooms/[^/]*$", true),
                ElementsAre(home + "/Rooms/Blue"));
    EXPECT_THAT(FilePathTools::GetFiles(home + "/lost", ".", true), IsEmpty());
    EXPECT_THAT(FilePathTools::GetFiles(home, "(", true), IsEmpty()) << "that is no pattern";
    // The last part of an entry decides, so "home/ui" is left out. The result has slashes in place
    // of the backslashes and keeps its case.
    EXPECT_THAT(FilePathTools::SelectEntries({"UI\\Home\\", "home/ui"}, "^home$"), ElementsAre("UI/Home/"));

    // Copying must overwrite what is already there under the same name.
    WriteWhole(fs::path(copy) / "door.png", "an older one");
    FilePathTools::CopyDirectory(home, copy);
    EXPECT_EQ(ReadWhole(fs::path(copy) / "door.png"), "door.png");
    EXPECT_EQ(ReadWhole(fs::path(copy) / "Rooms/lamp.PNG"), "Rooms/lamp.PNG");
    EXPECT_FALSE(FilePathTools::DeleteDirectory(copy, false)) << "it isn't empty";
    EXPECT_TRUE(FilePathTools::DeleteDirectory(copy, true));
    EXPECT_TRUE(FilePathTools::DeleteDirectory(copy, true)) << "it has gone already";
    EXPECT_FALSE(fs::exists(copy));

    // The folder was deleted just above, so this has to create it again.
    CommonResUtils::AddPlaceholderFile(copy);
    EXPECT_EQ(ReadWhole(fs::path(copy) / "placeholder.txt"),
              "this is a placeholder_file for buildAssetBundles\n");
}

}  // namespace
