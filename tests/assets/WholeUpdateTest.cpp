/*
 * Checks that an update of two bundles, shapes.ab and tables.ab, goes in together or not at all.
 * Publish builds bundles and moves them into the server's folder, Offer hands the matching version
 * file to VersionManager, and Fetch runs a DownloadTask over the files offered. NextStart then
 * restarts the game and compares the recorded MD5 sums with the files on disk. The tests share
 * `offered`, which holds the version published last, so a wait path worked out after another
 * Publish belongs to the newer version. Faults set on the server make tables.ab fail or come late,
 * while shapes.ab arrives and waits.
 */
#include <chrono>

#include "assets/DownloadTask.h"
#include "assets/FilePathTools.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "gameserver/ResourceServer.h"
#include "support/PackedWorld.h"

namespace fs = std::filesystem;

namespace {

// A player with two old bundles that fit together, and a server that publishes new ones.
class WholeUpdateTest : public PackedWorldTest {
protected:
    // The members are built before this body runs, so the server's address is known when the
    // configuration is written. Publish comes before Install because it ends by building "old"
    // again, and that is what the player gets.
    WholeUpdateTest() {
        WriteWhole(content / "Settings/ConfigurationController.json",
                   R"({"version": "RELEASE", "Res_Server_URL_Release": ")" + server.Address() + "\"}");
        Publish("new");
        Install();
    }

    void Make(const std::string& text) const {
        Build(text, {{"Shapes", {{"a.json", text}}}, {"Tables", {{"a.json", text}}}});
    }
    // The version file is read before the last Make builds "old", so `offered` describes the files
    // that were moved to the server. Its Version is set to `text` because the server's folder has
    // that name.
    void Publish(const std::string& text) {
        Make(text);
        offered = VersionInfo::Parse(ReadWhole(content / "versionfile/Version.json")).value();
        offered.Version = text;
        fs::create_directories(content / "server/android");
        // Moving the folder clears the way for the "old" build. A move onto a folder with files in
        // it fails, so a test can publish each text only once.
        fs::rename(content / "android", content / "server/android" / text);
        Make("old");  // What came with the game.
    }
    // More than a getter: it gives the version file to VersionManager as an answer with status
    // 200. Some tests call it for that alone and drop the map from bundle to MD5.
    OrderedMap<std::string> Offer() const {
        EXPECT_TRUE(VersionManager::Instance().TakeRemoteVersionFile("", {200, offered.Text()}));
        OrderedMap<std::string> files;
        for (const std::string& key : offered.GetAllBundles()) files[key] = offered.FindBundle(key)->Md5;
        return files;
    }
    // Whether the update has come; `meanwhile` happens when it has been asked for.
    bool Fetch(const std::function<void()>& meanwhile = [] {}) const {
        bool hasCome = false;
        // The callback writes to a local variable, so Fetch must not return before the task has
        // finished.
        DownloadTask task(Offer(), [&](bool success) { hasCome = success; });
        task.Start();
        meanwhile();
        EXPECT_TRUE(Comes([&] { return task.Finished(); }));
        return hasCome;
    }
    // His bundles at the next start, if the record tells the truth about them.
    std::string NextStart() const {
        Restart();
        Install();
        const std::string bundles = Bundles();
        // The text returned on a mismatch equals none of the expected ones, so the calling test
        // fails and shows why.
        for (const std::string& key : offered.GetAllBundles())
            if (VersionManager::Instance().GetAssetBundleInfo(key).Md5 != FilesMd5(key))
                return "a wrong record";
        return bundles;
    }
    std::string FilesMd5(const std::string& key) const { return AssetUtils::BuildFileMd5(Mine(key)); }
    fs::path WaitPath(const std::string& key) const {
        return FilePathTools::GetBundleWaitPath(key, offered.FindBundle(key)->Md5);
    }
    // Counts names with something after ".ab.", as waiting files have. "shapes.ab" itself ends
    // there and isn't counted.
    int FilesBeside() const {
        int count = 0;
        for (const auto& entry : fs::directory_iterator(Mine("")))
            count += entry.path().filename().string().find(".ab.") != std::string::npos;
        return count;
    }

    ResourceServer server{content / "server"};
    VersionInfo offered;
};

TEST_F(WholeUpdateTest, ArrivesAsAWholeOrNotAtAll) {
    server.SetFault("/android/new/tables.ab", {.status = 404});
    EXPECT_FALSE(Fetch());
    // The task can end with the failure of tables.ab before shapes.ab has been stored, so this
    // waits for the file.
    EXPECT_TRUE(Comes([this] { return fs::exists(WaitPath("shapes.ab")); }));
    EXPECT_EQ(Bundles(), "shapes=old tables=old");
    EXPECT_EQ(NextStart(), "shapes=old tables=old");

    server.SetFault("/android/new/tables.ab", {});
    // The result is dropped on purpose: reading the list empties it, so the count below covers the
    // second Fetch alone.
    server.Requests();
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(server.Requests().size(), 2u) << "what has come before isn't fetched again";
    EXPECT_EQ(NextStart(), "shapes=new tables=new");
    EXPECT_EQ(FilesBeside(), 0);
}

TEST_F(WholeUpdateTest, WhoeverAskedLastHearsOfTheEnd) {
    std::string heard;
    DownloadTask task(Offer(), [&](bool) { heard += "first"; });
    task.Start();
    // This replaces the callback given to the constructor. If both were called, `heard` would be
    // "firstlast".
    task.RefreshCB([&](bool success) { heard += success ? "last" : "nothing came"; });
    EXPECT_TRUE(Comes([&] { return task.Finished(); }));
    EXPECT_EQ(heard, "last");
}

TEST_F(WholeUpdateTest, WhatIsDamagedWhileItWaitsIsFetchedAgain) {
    server.SetFault("/android/new/tables.ab", {.status = 404});
    EXPECT_FALSE(Fetch());
    EXPECT_TRUE(Comes([this] { return fs::exists(WaitPath("shapes.ab")); }));
    // The file keeps its name, which goes by the right MD5, but not its content. Being there isn't
    // enough for it to be used.
    fs::resize_file(WaitPath("shapes.ab"), 9);
    server.SetFault("/android/new/tables.ab", {});
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(NextStart(), "shapes=new tables=new");
}

TEST_F(WholeUpdateTest, LeavesNothingWhenItIsWithdrawn) {
    server.SetFault("/android/new/tables.ab", {.status = 404});
    EXPECT_FALSE(Fetch());
    EXPECT_GT(FilesBeside(), 0);
    Publish("newer");
    Offer();
    EXPECT_EQ(FilesBeside(), 0);
    EXPECT_EQ(NextStart(), "shapes=old tables=old");
}

// The server publishes the next version while this one is on its way.
TEST_F(WholeUpdateTest, FitsTogetherWhateverIsPublishedMeanwhile) {
    // The task got its list of "new" files before the lambda runs, so it ends with those. Publish
    // has changed `offered` by then, so the next Fetch asks for "newer".
    EXPECT_TRUE(Fetch([this] { Publish("newer"), Offer(); }));
    EXPECT_EQ(Bundles(), "shapes=new tables=new");
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(NextStart(), "shapes=newer tables=newer");
}

// What has arrived of it already goes then, so the rest mustn't go in alone.
TEST_F(WholeUpdateTest, NeverGoesInByHalvesWhenTheNextOneIsPublishedMeanwhile) {
    // The delay keeps the task unfinished until the newer version has been offered.
    server.SetFault("/android/new/tables.ab", {.delay = std::chrono::milliseconds(300)});
    EXPECT_FALSE(Fetch([this] {
        // Must come before Publish, since WaitPath takes the MD5 from `offered`.
        EXPECT_TRUE(Comes([this] { return fs::exists(WaitPath("shapes.ab")); }));
        Publish("newer");
        Offer();
    }));
    EXPECT_EQ(Bundles(), "shapes=old tables=old");
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(NextStart(), "shapes=newer tables=newer");
}

// Files have begun to go in, and so many of them are there.
TEST_F(WholeUpdateTest, IsFinishedAtTheNextStartWhenTheGameWasKilledInTheMiddle) {
    const std::vector<std::string> keys = offered.GetAllBundles();
    VersionInfo next = offered;
    next.UniqueID = "old";
    // Plays each point at which the game can have stopped. With two bundles `moved` is 0, 1 and 2:
    // at 1 the first is in its place and the second still waits.
    for (std::size_t moved = 0; moved <= keys.size(); ++moved) {
        // Each round begins without the files of the last one, and the check that follows shows
        // that the old bundles are back.
        fs::remove_all(Mine(""));
        EXPECT_EQ(NextStart(), "shapes=old tables=old");
        for (std::size_t i = 0; i < keys.size(); ++i) {
            WriteWhole(i < moved ? Mine(keys[i]) : WaitPath(keys[i]),
                       ReadWhole(content / "server/android/new" / keys[i]));
        }
        WriteWhole(Mine(VersionManager::nextVersionFileName), next.Text());
        EXPECT_EQ(NextStart(), "shapes=new tables=new") << moved;
        EXPECT_EQ(FilesBeside(), 0);
    }
}

}  // namespace
