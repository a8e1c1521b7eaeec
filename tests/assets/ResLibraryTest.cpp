/*
 * Checks how the folder, name and version of a bundle become its path on the device, its path on
 * the server and its full address, for rooms, tovelings and the public library. The constructor
 * writes the settings before any controller is asked for. The players' and the makers' addresses
 * differ in the host, so the expected text shows which of them was taken.
 */
#include "assets/spare/ResLibrary.h"

#include <gmock/gmock.h>

#include "assets/formats/ResPublicLibraryCommit.h"
#include "support/PackedWorld.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Settings that name the players' servers and the makers' own, for a game that is played by players.
class ResLibraryTest : public PackedWorldTest {
protected:
    ResLibraryTest() {
        // This makes the plain getters choose the Release addresses.
        Write("ConfigurationController", R"("version": "RELEASE")");
        for (const char* library : {"HomeRoomConfigController", "TovelingGameConfigController"})
            Write(library, R"("ResVersionCode": 7, "Res_Server_URL_Release": "https://players/",
                              "Res_Server_URL_Beta": "https://makers/")");
        // These addresses have no slash at the end, unlike those above. Both kinds must give a
        // single slash in the result.
        Write("ResPublicLibraryController", R"("Commit_Android": [{"Commit": "c1",
            "Res_Server_URL_Release": "https://players", "Res_Server_URL_Beta": "https://makers"}])");
    }
    void Write(const std::string& settings, const std::string& values) const {
        WriteWhole(content / "Settings" / (settings + ".json"), "{" + values + "}");
    }
};

TEST_F(ResLibraryTest, EachBundleHasItsPlaceHereAndThere) {
    auto& rooms = HomeRoomConfigController::Instance();
    const BaseFolderInfo folder{"Room/R 1", true};
    const BaseResFakeInfo room = rooms.RoomResFakeInfo(folder, "Room");
    EXPECT_EQ(room.LocalABPath, "Room/R 1/Room.ab");
    EXPECT_EQ(room.DownloadABPath, "7/Room/R 1/Room.ab");
    EXPECT_THAT(room.DependenciesBundleNames, ElementsAre("dummymaterial.ab", "room/r 1/item.ab"));
    // "7/Room/R 1/Room.ab" gets the platform in front, turns to lower case, and its space becomes
    // %20. The path on the device above keeps its letters.
    EXPECT_EQ(rooms.GetDownLoadUrl(room), "https://players/android/7/room/r%201/room.ab");
    // The makers' host is taken here although the game is a release.
    EXPECT_EQ(rooms.GetDownLoadUrlForInitial(room), "https://makers/android/7/room/r%201/room.ab");

    rooms.FakeVersionInfos = {room, rooms.RoomResFakeInfo(folder, "2DRes")};
    // Upper and lower case don't matter for the search. The result points into the list, so the
    // list must not be replaced or grow before the last use of it.
    const BaseResFakeInfo* found = rooms.GetRoomResInfoByABPath("room/r 1/ROOM.ab");
    ASSERT_TRUE(found);
    EXPECT_EQ(rooms.GetRoomResInfoByABPath("room/r2/room.ab"), nullptr);
    // The bundles are matched by targetPath and not by the keys "a" and "b". The second has
    // version 6 where the settings say 7, so its md5 is passed over.
    rooms.RefreshMd5({{"a", {.targetPath = "7/room/r 1/room.ab", .md5 = "new", .versionCode = 7}},
                      {"b", {.targetPath = "7/Room/R 1/2DRes.ab", .md5 = "old", .versionCode = 6}}},
                     false);
    EXPECT_EQ(found->GetPlatformMd5(), "new");
    EXPECT_EQ(rooms.FakeVersionInfos[1].GetPlatformMd5(), "") << "that was another version";

    const auto& tovelings = TovelingGameConfigController::Instance();
    // The second argument becomes the path on the device, the third the one on the server.
    const BaseResFakeInfo cat = tovelings.TovelingGameFakeInfo(false, "Toveling/Cat", "Pets/1");
    EXPECT_EQ(cat.LocalABPath, "Toveling/Cat.ab");
    EXPECT_EQ(tovelings.GetDownLoadUrl(cat), "https://players/android/7/pets/1.ab");
    EXPECT_THAT(cat.DependenciesBundleNames, IsEmpty());

    const ResPublicLibraryCommit& icons = ResPublicLibraryController::Instance().Commit_Android.at(0);
    // The commit stands where the others have their version number.
    EXPECT_EQ(icons.GetVersionFileUrl(), "https://players/android/c1/Version.10000.txt");
    EXPECT_EQ(icons.GetVersionFileUrl(true), "https://makers/android/c1/Version.10000.txt");
}

}  // namespace
