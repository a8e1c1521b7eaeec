/*
 * Gives a test its own pack and player's folder on disk and takes them through the game's real
 * installation. Build writes the bundles with a version file and settings that agree with them,
 * Install lets the VersionManager bring them to the player, and Bundles tells as text what has
 * arrived. Restart drops the world and the configurations held in memory while the files stay, so
 * a test can build a newer pack and install over the older one.
 */
#include "support/PackedWorld.h"

#include <unistd.h>

#include <fstream>
#include <iterator>
#include <set>

#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/AssetUtils.h"
#include "assets/formats/AtlasConfigController.h"
#include "assets/formats/BundleKey.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"

namespace fs = std::filesystem;

namespace {

// The process number keeps apart tests that run at the same time.
fs::path Folder(const char* name) {
    return fs::temp_directory_path() / ("packed.ab." + std::to_string(getpid())) / name;
}

}  // namespace

std::string PacksVersionFile() {
    const std::string config = ReadWhole("build/pack/Settings/AssetConfigController.json");
    return "/android/Version." + Json::Read<AssetConfigController>(config).VersionCode + ".txt";
}

// A file that can't be opened gives an empty string, not an error.
std::string ReadWhole(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator(stream), {}};
}

void WriteWhole(const fs::path& file, const std::string& text) {
    fs::create_directories(file.parent_path());
    fs::remove(file);  // The file may be a link to one of the real pack.
    std::ofstream(file, std::ios::binary) << text;
}

PackedWorldTest::PackedWorldTest() : data(Folder("data")), content(Folder("pack")) {
    // The parent holds both data and content, so this clears the two of them.
    fs::remove_all(data.parent_path());
    fs::create_directories(data);
    WriteWhole(content / "Settings/ConfigurationController.json", "{}");
    Program::SetFolders(data, content);
    Preferences::Open(data);
    Restart();
}

PackedWorldTest::~PackedWorldTest() {
    Restart();
    Preferences::Close();
    fs::remove_all(data.parent_path());
}

void PackedWorldTest::Restart() {
    ObjectWorld::Instance().Clear();
    AssetConfigController::Forget();
    AtlasConfigController::Forget();
}

void PackedWorldTest::Build(const std::string& id, const Assets& assets, const Needs& needs) const {
    VersionInfo version{.Version = "v1_0_0", .UniqueID = id, .EngineVersion = "1.0.0"};
    AssetConfigController config;
    BundleGroup& group = config.Groups.emplace_back();
    group.GroupName = "All";
    version.Add("All", {});
    // Bundles of an earlier build would otherwise stay in the pack beside the new ones.
    fs::remove_all(content / "android");
    for (const auto& [folder, entries] : assets) {
        const std::string key = BundleKey::OfFolder(folder), bytes = Bundle::Pack(entries);
        WriteWhole(Packed(key), bytes);
        // The sum is taken from the very bytes that were written, so the version file fits the
        // bundle.
        AssetBundleInfo info{.AssetBundleName = key, .Md5 = AssetUtils::CreateMD5(bytes)};
        info.HashString = info.Md5;
        // Tests name needs by folder, as in "Configs/Home", but the version file lists them by
        // bundle key.
        if (const auto found = needs.find(folder); found != needs.end())
            for (const std::string& need : found->second)
                info.DependenciesBundleNames.push_back(BundleKey::OfFolder(need));
        version.ResGroups["All"].Refresh(key, info);
        group.Paths.push_back({.Path = folder, .InInitialPacket = true});
    }
    WriteWhole(content / "versionfile/Version.json", version.Text());
    WriteWhole(content / "Settings/AssetConfigController.json", Json::Write(config));
}

// Runs one of two routines, as the manager decides: the patch after an installation over an older
// one, or the export of the bundles that came with the game. The version file is loaded after
// that.
void PackedWorldTest::Install() {
    bool isDone = false;
    auto& manager = VersionManager::Instance();
    manager.StartOfflineMode();
    const RoutineHandle routine = manager.Start(manager.IsNeedPatchVersionAfterOverLayInstall()
                                                    ? manager.PatchVersionAfterOverLayInstall()
                                                    : manager.CheckInInitialPacketExport(false));
    // The limit turns a routine that hangs into a failed test instead of an endless one.
    for (int frame = 0; frame < 100 && routine.IsRunning(); ++frame) Frame();
    EXPECT_FALSE(routine.IsRunning()) << "the installation never ends";
    manager.LoadVersionFile([&](bool) { isDone = true; });
    for (int frame = 0; frame < 10 && !isDone; ++frame) Frame();
    EXPECT_TRUE(isDone);
}

std::string PackedWorldTest::Bundles() const {
    std::set<std::string> bundles;
    // The set sorts the names, as a folder is listed in no certain order and tests compare the
    // whole text.
    if (fs::exists(Mine("")))
        for (const auto& entry : fs::recursive_directory_iterator(Mine("")))
            if (entry.path().extension() == ".ab") bundles.insert(fs::relative(entry.path(), Mine("")));
    std::string texts;
    for (const std::string& file : bundles) {
        const auto bundle = Bundle::Open(Mine(file));
        // Cuts off ".ab", so "configs/home.ab" whose entry "a" holds 1 becomes "configs/home=1". A
        // bundle without that entry shows "?", and one that can't be opened shows "damaged".
        texts += (texts.empty() ? "" : " ") + file.substr(0, file.size() - 3) + "=" +
                 (bundle ? bundle->Read("a", ResourceKind::Table).value_or("?") : "damaged");
    }
    return texts;
}
