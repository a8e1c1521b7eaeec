/*
 * Lays out a game folder and a server folder that are mostly links into the built pack, so that
 * nothing large is copied. The constructor leaves the game without its android folder; KeepOut
 * then links the bundles that come with the game and marks the others in the settings.
 */
#include "support/NewContent.h"

#include "assets/formats/AssetConfigController.h"
#include "assets/formats/BundleKey.h"
#include "engine/data/Json.h"
#include "support/PackedWorld.h"

namespace fs = std::filesystem;

static const fs::path pack = "build/pack";

static void Link(const fs::path& to, const fs::path& from) {
    // The target is made absolute because a relative one would be looked up from the link's own
    // folder.
    fs::create_directories(from.parent_path());
    fs::create_symlink(fs::absolute(to), from);
}

NewContent::NewContent(fs::path folder)
    : folder_(std::move(folder)),
      version(VersionInfo::Parse(ReadWhole(pack / "versionfile/Version.json")).value()) {
    for (const auto& entry : fs::directory_iterator(pack))
        if (entry.path().filename() != "android" && entry.path().filename() != "Settings")
            Link(entry.path(), content_ / entry.path().filename());
    // A real copy, since KeepOut rewrites a file in it and would change the pack through a link.
    fs::copy(pack / "Settings", content_ / "Settings");
    Link(pack / "versionfile/Version.json", files / fs::path(PacksVersionFile()).filename());
    Link(pack / "android", files / version.Version);
    WriteWhole(folder_ / "settings", R"({"Res_Server_URL_Release": ")" + server.Address() + "\"}");
}

NewContent::~NewContent() { fs::remove_all(folder_); }

// A second call would throw on the first bundle that is linked already.
void NewContent::KeepOut(const std::string& part) {
    const fs::path file = content_ / "Settings/AssetConfigController.json";
    auto config = Json::Read<AssetConfigController>(ReadWhole(file));
    for (BundleGroup& group : config.Groups)
        for (BundleState& bundle : group.Paths) {
            const std::string key = BundleKey::OfFolder(bundle.Path);
            bundle.InInitialPacket = key.find(part) == key.npos;
            if (bundle.InInitialPacket)
                Link(pack / "android" / key, content_ / "android" / key);
            else
                ++keptOut_;
        }
    WriteWhole(file, Json::Write(config));
}
