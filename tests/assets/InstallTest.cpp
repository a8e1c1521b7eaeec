/*
 * Checks that the bundles that come with the game get into the player's folder whole, whatever was
 * there before. A test builds a game, calls Install, changes the folder or the game, then calls
 * Restart and Install again and compares Bundles, which lists each bundle with its text.
 * Version.txt records the checksum of what is installed, and a preference remembers the build that
 * was exported. Both decide what is kept, replaced or mended. Full disks and killed processes are
 * played as well, and the last test covers the file writer by itself.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>

#include <fstream>
#include <functional>

#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Preferences.h"
#include "support/Kills.h"
#include "support/PackedWorld.h"

namespace fs = std::filesystem;

namespace {

using testing::HasSubstr;

class InstallTest : public PackedWorldTest {
protected:
    static Bundle::Entries Text(const std::string& text) { return {{"a.json", text}}; }

    // Puts a bundle with this text into the player's folder, as a download would, and records it if asked.
    void Download(const std::string& key, const std::string& text, bool isRecorded) const {
        const std::string bytes = Bundle::Pack(Text(text));
        WriteWhole(Mine(key), bytes);
        if (!isRecorded) return;
        // There must be a readable record already, so Install comes before a recorded download;
        // value() throws otherwise.
        auto record = VersionInfo::Parse(ReadWhole(Mine("Version.txt"))).value();
        AssetBundleInfo info{.AssetBundleName = key, .Md5 = AssetUtils::CreateMD5(bytes)};
        info.HashString = info.Md5;
        record.ResGroups["All"].Refresh(key, info);
        WriteWhole(Mine("Version.txt"), record.Text());
    }
    // Compares the files with the record in one direction only: a bundle on disk that the record
    // doesn't know isn't noticed.
    bool IsRecordTrue() const {
        const auto record = VersionInfo::Parse(ReadWhole(Mine("Version.txt")));
        if (!record) return false;
        for (const std::string& key : record->GetAllBundles())
            if (AssetUtils::BuildFileMd5(Mine(key)) != record->FindBundle(key)->Md5) return false;
        return true;
    }

    // In the player's folder the names are in lower case, so "Configs/Home" becomes
    // "configs/home.ab".
    const Assets both_ = {{"Configs/Home", Text("1")}, {"UI", Text("2")}};
};

TEST_F(InstallTest, EveryBundleIsInstalledOnceForEachBuild) {
    Build("first", both_);
    Install();
    EXPECT_EQ(Bundles(), "configs/home=1 ui=2");
    EXPECT_EQ(ReadWhole(Mine("Version.txt")), ReadWhole(content / "versionfile/Version.json") + "\n");
}

// Whatever becomes of the player's folder, and however: the next start mends it from a game that stays whole.
TEST_F(InstallTest, EachStartMendsWhatWasDamagedSinceTheLastOne) {
    // This writes into the existing file and doesn't replace it. If the player's file were a link
    // to the game's, the game would be damaged too, which the last check of the loop would show.
    const auto overwrite = [](const fs::path& file, const std::string& text) {
        std::ofstream(file, std::ios::binary) << text;
    };
    // "older" is a sound bundle with the wrong content, so being readable isn't enough. "fetched"
    // isn't part of the game and can't be mended from it, so it is expected to vanish.
    const std::pair<const char*, std::function<void()>> damages[] = {
        {"halved", [&] { fs::resize_file(Mine("ui.ab"), fs::file_size(Mine("ui.ab")) / 2); }},
        {"lost", [&] { fs::remove(Mine("configs/home.ab")); }},
        {"older", [&] { overwrite(Mine("ui.ab"), Bundle::Pack(Text("older"))); }},
        {"fetched", [&] { Download("rooms.ab", "3", true), overwrite(Mine("rooms.ab"), "no bundle"); }},
        {"no record", [&] { fs::resize_file(Mine("Version.txt"), 9); }},
        {"a damaged disk",
         [&] {
             fs::remove(Mine("Version.txt"));
             fs::create_symlink("/proc/self/mem", Mine("Version.txt"));  // Each try to read it fails.
         }},
        {"everything", [&] { fs::remove_all(data / "DownLoad"); }},
    };
    Build("first", both_);
    Install();
    for (const auto& [name, damage] : damages) {
        SCOPED_TRACE(name);
        // The damage is done before the restart, and each case ends with a mended folder, from
        // which the next one begins.
        damage();
        Restart();
        Install();
        EXPECT_EQ(Bundles(), "configs/home=1 ui=2");
        EXPECT_EQ(Bundle::Open(Packed("ui.ab"))->Read("a", ResourceKind::Table), "2");
    }
}

TEST_F(InstallTest, AFolderThatSharesFilesWithTheGameGetsItsOwn) {
    Build("first", both_);
    Install();
    fs::remove(Mine("ui.ab"));
    // Both names now stand for the same bytes on disk. A count of 1 at the end shows that the
    // player's file has become a separate one.
    fs::create_hard_link(Packed("ui.ab"), Mine("ui.ab"));
    Restart();
    Install();
    EXPECT_EQ(Bundles(), "configs/home=1 ui=2");
    EXPECT_EQ(fs::hard_link_count(Packed("ui.ab")), 1u);
}

TEST_F(InstallTest, OnlyTheFormOfAtlasesThatTheDeviceShowsIsKept) {
    Build("first", {{"Toys/Hd", Text("1")}, {"Toys/Sd", Text("2")}, {"UI", Text("3")}});
    Install();
    EXPECT_EQ(Bundles(), "toys/hd=1 ui=3");
    // The game has no small form of these rooms, so the large one stays even on a weak device.
    Download("rooms/hd.ab", "4", true);  // Its small form is still at the server.
    for (const auto& [isWeak, bundles] :
         {std::pair(true, "rooms/hd=4 toys/sd=2 ui=3"), std::pair(false, "rooms/hd=4 toys/hd=1 ui=3")}) {
        Restart();
        // Set between the restart and the installation, which goes by it. The second round
        // switches back, so the large toys must return and the small ones go.
        ResourcesManager::Instance().UseSDAtlas(isWeak);
        Install();
        EXPECT_EQ(Bundles(), bundles);
    }
}

TEST_F(InstallTest, ABuildWithoutBundlesIsInstalledAtOnce) {
    Build("empty", {});
    Install();
    // The preference holds the name of the build once its export is complete, even if there was
    // nothing to copy.
    EXPECT_EQ(Preferences::GetText("InInitialPacketExported"), "empty");
}

TEST_F(InstallTest, AMissingBundleIsNamedAndInstalledLater) {
    Build("first", both_);
    fs::remove(Packed("ui.ab"));
    Install();
    Forgive(HasSubstr("ui.ab"));
    EXPECT_EQ(Bundles(), "configs/home=1");

    // The build has the same name as before, so the incomplete installation must not have been
    // remembered as done.
    Build("first", both_);
    Restart();
    Install();
    EXPECT_EQ(Bundles(), "configs/home=1 ui=2");
    EXPECT_TRUE(IsRecordTrue());
}

TEST_F(InstallTest, AFullDiskIsToldOnceAndTheNextStartGoesOn) {
    int told = 0;
    // Two bundles fail, but the player is to see one window.
    EventManager::Instance().Subscribe<ConfirmWindowEvent>([&](const ConfirmWindowEvent& event) {
        ++told;
        EXPECT_THAT(event.UiData.DescString, HasSubstr("storage_full"));
    });
    Build("first", both_);
    fs::create_directories(Mine("configs"));
    // A new file is first written beside the old one under ".new". With a link to /dev/full in
    // that place each write fails for lack of room. An earlier link has to go first, or creating
    // the new one would throw.
    const auto fill = [&] {
        for (const std::string file : {"ui.ab", "configs/home.ab"}) {
            fs::remove(Mine(file + ".new"));
            fs::create_symlink("/dev/full", Mine(file + ".new"));
        }
    };
    fill();
    Install();
    EXPECT_EQ(told, 1);
    Forgive(HasSubstr("No space left"));
    Forgive(HasSubstr("UI_storage_full_notice_text"));
    EXPECT_EQ(Bundles(), "");

    fill();
    // The bundle was never installed, so the text has to come from the game's own copy.
    const auto text = ResourcesManager::Instance().LoadResource<std::string>("UI/a");
    EXPECT_EQ(text ? *text : "", "2") << "he can play with what the game came with";
    Forgive(HasSubstr("ui.ab"));

    fs::remove(Mine("configs/home.ab.new"));
    Restart();
    Install();
    EXPECT_EQ(Bundles(), "configs/home=1 ui=2");
}

TEST_F(InstallTest, ARepeatedExportKeepsNewerDownloadsAndMendsWhatIsDamaged) {
    Build("first", both_);
    Install();
    Download("ui.ab", "newer", true);
    Download("configs/home.ab", "other", false);
    // Without this preference the export runs again, although the build is the same.
    Preferences::Delete("InInitialPacketExported");
    Restart();
    Install();
    // The recorded download matches its checksum and stays. The other has bytes that the record
    // doesn't know and is replaced by the game's.
    EXPECT_EQ(Bundles(), "configs/home=1 ui=newer");
    EXPECT_TRUE(IsRecordTrue());
}

TEST_F(InstallTest, AnUpdateOfTheGameReplacesOnlyWhatItHasDifferently) {
    Build("first", {{"Configs/Home", Text("1")}, {"UI", Text("2")}, {"Old", Text("3")}});
    Install();
    // The time of the last write shows whether an unchanged bundle was written again; its text
    // alone couldn't.
    const auto untouched = fs::last_write_time(Mine("configs/home.ab"));
    Download("theirs.ab", "5", false);
    Download("fetched.ab", "6", true);
    Build("second", {{"Configs/Home", Text("1")}, {"UI", Text("new")}, {"Rooms", Text("4")}});
    WriteWhole(content / "Old/a.json", "no bundle any more");
    Restart();
    Install();
    // "old" came with the first build and is gone with the second. The two downloads never
    // belonged to the game and stay, whether recorded or not.
    EXPECT_EQ(Bundles(), "configs/home=1 fetched=6 rooms=4 theirs=5 ui=new");
    EXPECT_EQ(fs::last_write_time(Mine("configs/home.ab")), untouched);
    EXPECT_TRUE(IsRecordTrue());
}

TEST_F(InstallTest, BundlesOfAnUnreadableKindAllGo) {
    // The record's id and engine version, the version of the new build, and whether the folder is
    // emptied. 2020.3.33 to 2020.3.34 empties it, but 2020.3.34f1 to 2020.3.40 doesn't, so not
    // every change of version counts.
    const struct {
        const char *id, *before, *now;
        bool isEmptied;
    } cases[] = {
        {"a", "2020.3.33", "2020.3.34", true},
        {"a", "2020.3.34f1", "2020.3.40", false},
        {"a", "2019.4.40", "2019.4.41", false},
        {"a", "1.9", "2.0", true},
        {"", "1.0", "1.0", true},
    };
    for (const auto& [id, before, now, isEmptied] : cases) {
        SCOPED_TRACE(std::string(before) + " " + now);
        Build("new", {{"UI", Text("2")}});
        auto version = VersionInfo::Parse(ReadWhole(content / "versionfile/Version.json")).value();
        // The same parsed version is written twice: to the game with the new engine version, then
        // to the player's folder with the old one and the id of the case.
        version.EngineVersion = now;
        WriteWhole(content / "versionfile/Version.json", version.Text());
        version.UniqueID = id;
        version.EngineVersion = before;
        WriteWhole(Mine("Version.txt"), version.Text());
        // No installation would replace or mend this file, so its absence shows that the whole
        // folder was emptied.
        WriteWhole(Mine("rooms/left.txt"), "from long ago");
        Restart();
        Install();
        EXPECT_EQ(fs::exists(Mine("rooms/left.txt")), !isEmptied);
        EXPECT_EQ(Bundles(), "ui=2");
    }
}

TEST_F(InstallTest, WithoutARecordTheBytesTellWhatTheBundlesAre) {
    // An empty file, one that breaks off in the middle, and sound JSON that isn't an object.
    for (const char* damage : {"", "{\"Version\": \"v1_0", "[]"}) {
        Build("first", {{"Configs/Home", Text("1")}, {"UI", Text("2")}});
        Install();
        Download("ui.ab", "newer", true);
        WriteWhole(Mine("Version.txt"), damage);
        Restart();
        Install();
        // The newer download was recorded, but with the record lost nothing vouches for its bytes,
        // and the game's bundle takes its place.
        EXPECT_EQ(Bundles(), "configs/home=1 ui=2") << damage;
        EXPECT_TRUE(IsRecordTrue());
    }
}

// What a killed process leaves behind never keeps the next one from having every bundle whole.
TEST_F(InstallTest, AKilledInstallationIsCompletedByTheNextStart) {
    // 3 << 20 bytes, 3 MiB for each bundle, give the installation enough work to be interrupted.
    // The folder's name at the end makes the four differ.
    const std::string large(3 << 20, 'x');
    Assets assets;
    for (const char* folder : {"A", "B", "C", "D"})
        assets[folder] = {{"a.json", "1"}, {"b.png", large + folder}};
    for (int frames = 0; frames < 7; ++frames) {
        SCOPED_TRACE(frames);
        // A new name in each round makes the installation due again.
        Build("build " + std::to_string(frames), assets);
        if (frames % 2) fs::remove(Mine("Version.txt"));
        Restart();
        LiveAndDie([&] {
            Preferences::Open(data);
            auto& manager = VersionManager::Instance();
            // Start only sets the installation going; the frames below carry it on. With 0 frames
            // the process dies right after the start, with 6 it gets furthest.
            manager.Start(manager.PatchVersionAfterOverLayInstall());
            for (int frame = 0; frame < frames; ++frame) Frame();
        });
        // The preferences are opened again in this process, to read what the dead one left on
        // disk.
        Preferences::Open(data);
        Install();
        EXPECT_EQ(Bundles(), "a=1 b=1 c=1 d=1");
        EXPECT_TRUE(IsRecordTrue());
        // The next round begins with an empty folder.
        fs::remove_all(Mine(""));
    }
}

TEST_F(InstallTest, ADamagedBundleIsRestoredOnceInARun) {
    Build("first", both_);
    auto& manager = VersionManager::Instance();
    // Before the installation the call must fail and, as the next line checks, must not create a
    // record either.
    EXPECT_FALSE(manager.RestoreBundle("ui.ab")) << "nothing is repaired before the record is known";
    EXPECT_FALSE(fs::exists(Mine("Version.txt")));
    Install();

    Download("ui.ab", "newer", true);
    Restart();
    Install();
    auto& again = VersionManager::Instance();
    WriteWhole(Mine("ui.ab"), "damaged");
    EXPECT_TRUE(again.RestoreBundle("ui.ab"));
    // The game has only its own "2", so the newer text is lost, and the record has to follow to
    // the restored checksum.
    EXPECT_EQ(Bundles(), "configs/home=1 ui=2");
    EXPECT_TRUE(IsRecordTrue());
    fs::remove(Mine("ui.ab"));
    // The game still has this bundle, but it was restored once already in this run.
    EXPECT_FALSE(again.RestoreBundle("ui.ab"));

    Download("rooms/1.ab", "damaged", true);
    EXPECT_FALSE(again.RestoreBundle("rooms/1.ab")) << "it didn't come with the game";
    // A damaged bundle that can't be restored is deleted, so it isn't met again.
    EXPECT_FALSE(fs::exists(Mine("rooms/1.ab")));
    // A name that climbs out of the folder is refused and reported.
    EXPECT_FALSE(again.RestoreBundle("../outside.ab"));
    Forgive(HasSubstr("outside"));
}

TEST(FileWriterTest, AnUnfinishedFileNeverTakesThePlaceOfAWholeOne) {
    const fs::path file = fs::temp_directory_path() / ("writer" + std::to_string(getpid())) / "file";
    // Replace also creates the missing folder.
    FileWriter::Replace(file, "old");
    for (int step = 0; step < 3; ++step) {
        // The child dies after opening the file, after one write and after two. _exit skips
        // destructors and the flushing of buffers, so nothing is tidied up, much as when a process
        // is killed.
        const pid_t child = fork();
        if (child == 0) {
            FileWriter writer(file);
            for (int i = 0; i < step; ++i) writer.Write("half");
            _exit(0);
        }
        // The child must have ended before the file is read, or the check could come too early.
        waitpid(child, nullptr, 0);
        EXPECT_EQ(ReadWhole(file), "old");
    }
    // Here the destructor does run, but a writer that was never told to finish must leave the old
    // file alone as well.
    FileWriter(file).Write("given up");
    EXPECT_EQ(ReadWhole(file), "old");
    FileWriter::Replace(file, "new");
    EXPECT_EQ(ReadWhole(file), "new");
    // The killed children may have left their ".new" file behind; a successful Replace leaves
    // none.
    EXPECT_FALSE(fs::exists(file.string() + ".new"));
    fs::remove_all(file.parent_path());
}

}  // namespace
