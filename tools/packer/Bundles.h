#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Record.h"
#include "assets/formats/VersionInfo.h"
#include "engine/data/Fields.h"

namespace packer {

// The table content/bundles.json: which folders of assets are plain files in the pack, and which are bundles,
// each updated by the rule of its group. What the game shows before its bundles are installed as well as
// later is both. Folders are named by patterns: "Room*" is any name that begins so, and "**" at the end means
// everything below too.
struct BundleTable {
    struct Group {
        bool updateWholeGroup = false;  // All its bundles together, or each when it is wanted.
        std::vector<std::string> folders;
        FIELDS(Group, updateWholeGroup, folders)
    };
    std::string version, versionCode, engineVersion, secret;
    std::vector<std::string> builtIn;
    std::vector<std::string> later;  // Don't come with the game: players fetch them from the resource server.
    NamedList<Group> groups;
    FIELDS(BundleTable, version, versionCode, engineVersion, secret, builtIn, later, groups)

    static bool Matches(std::string_view folder, std::string_view pattern);
};

// Sorts the finished assets into the two halves of what the game is given: plain files, which it can read at
// once, and a bundle for each other folder, with the version file that lists them.
class Bundles {
public:
    // `assets` is the folder of the finished files, `sources` tells where each came from. Refused when the
    // game could not find, update or load one of the bundles.
    Bundles(const std::filesystem::path& table, std::filesystem::path assets,
            const std::multimap<std::string, std::string>& sources);

    // Writes the bundles whose assets have changed into the folder "android" of the pack.
    void WriteBundles(const std::filesystem::path& pack, Record& record);
    // Writes everything else that the game is given. The version file comes last, so that it never promises a
    // bundle that isn't there.
    void WriteBuiltIn(const std::filesystem::path& pack, Record& record) const;
    // Lays all bundles of the finished pack out for players who ask a web server for them. Those who play
    // meanwhile find whole what they know of: each version has a folder of its own, and only the version
    // file, the last to come, leads to the new one. Refused when that folder holds anything else already.
    void Publish(const std::filesystem::path& pack, const std::filesystem::path& server) const;

private:
    struct Folder {
        std::string path;
        bool isBuiltIn = false;  // Plain files.
        bool isLater = false;
        std::string group;  // Of its bundle; empty when it has none.
        std::vector<std::string> files;
        std::map<std::string, std::string> needs;  // Bundles, each with a template that uses one of its own.
        AssetBundleInfo info;
    };

    void Sort(Folder& folder) const;
    void FindNeeds();
    std::size_t CheckDepth(const std::string& key, std::vector<std::string> way,
                           std::map<std::string, std::size_t>& depths) const;
    std::string Fingerprint(const Folder& folder) const;
    std::string Pack(const Folder& folder) const;
    std::string MakeVersionFile() const;
    std::string MakeAssetConfig() const;
    std::string MakeAtlasConfig() const;

    const std::filesystem::path tableFile_, assets_;
    BundleTable table_;
    std::map<std::string, Folder> folders_;  // By the keys that their bundles have, or would have.
};

}  // namespace packer
