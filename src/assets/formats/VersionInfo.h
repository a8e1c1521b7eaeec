#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/formats/ResPublicLibraryCommit.h"
#include "engine/data/OrderedMap.h"

// Whether a bundle's file lies in the player's folder.
enum class AssetState : int { NotExist = 0, ExistInDownLoad = 1 };

template <>
struct Describe<AssetState> {
    static ValueType Make() { return {.kind = ValueType::Kind::Int, .bytes = sizeof(AssetState)}; }
};

// What the game must know of a bundle without opening it: what it holds, as a digest, and which other bundles
// have to be open first.
struct AssetBundleInfo {
    std::string AssetBundleName;
    std::vector<std::string> DependenciesBundleNames;
    std::string HashString;  // Equal for equal content.
    std::string Md5;         // Of the file, in small hexadecimal digits.
    std::uint32_t Crc = 0;
    AssetState State = AssetState::NotExist;
    // Bundles of a shared library: which one, and their place there.
    bool FromOutside = false;
    std::string AssetBundleNameOutside, AssetBundleGroupOutside, AssetBundlePathOutside;
    FIELDS(AssetBundleInfo, AssetBundleName, DependenciesBundleNames, HashString, Md5, Crc, State,
           FromOutside, AssetBundleNameOutside, AssetBundleGroupOutside, AssetBundlePathOutside)
};

// Bundles that are updated by the same rule: all together, or each when it is wanted.
struct VersionItemInfo {
    OrderedMap<AssetBundleInfo> AssetBundles;  // By their keys; see BundleKey.
    std::string Version;
    bool UpdateWholeGroup = false;
    FIELDS(VersionItemInfo, AssetBundles, Version, UpdateWholeGroup)

    // The entry under this key, or none.
    const AssetBundleInfo* Find(const std::string& key) const;
    // Adds an entry; one that is there already stays, with a log line.
    void Add(const std::string& key, const AssetBundleInfo& info);
    // Puts an entry in the place of what was under its key.
    void Refresh(const std::string& key, const AssetBundleInfo& info) { AssetBundles[key] = info; }
    void Refresh(const OrderedMap<AssetBundleInfo>& bundles) { AssetBundles = bundles; }
};

// The catalogue of the game's bundles, the "version file". There are three: the one that the game was built
// with, the one of what lies in the player's folder, and the newest on the resource server. Comparing them
// tells what has to be fetched.
struct VersionInfo {
    std::string Version;  // The server's folder of these bundles.
    OrderedMap<VersionItemInfo> ResGroups;
    std::string UniqueID;       // Differs between any two builds that differ in their bundles.
    std::string EngineVersion;  // Bundles of another first number can't be read.
    std::vector<ResPublicLibraryCommit> ResPublicLibraryCommits;
    FIELDS(VersionInfo, Version, ResGroups, UniqueID, EngineVersion, ResPublicLibraryCommits)

    // None, with a warning, when the text is cut or no version file. Entries whose names would lead out
    // of the player's folder are left out.
    static std::optional<VersionInfo> Parse(std::string_view text);
    std::string Text() const;

    // Adds a group; one that is there already stays, with a log line.
    void Add(const std::string& groupName, const VersionItemInfo& group);
    // Puts its entries in the place of what was under their keys; a group that isn't there yet is added.
    void Refresh(const std::string& groupName, const VersionItemInfo& group);
    const VersionItemInfo* GetVersionItemInfo(const std::string& groupName) const;
    // The first entry under this key in any group, or none.
    const AssetBundleInfo* FindBundle(const std::string& key) const;

    std::vector<std::string> GetAllBundles() const;  // The keys of all groups.
    std::vector<std::string> GetAssetBundlesByKey(const std::string& groupName) const;
    // One value of an entry, empty when there is none; hash and MD5 then also log an error.
    std::string GetAssetBundleByKeyAndName(const std::string& groupName, const std::string& key) const;
    std::string GetAssetBundleHash(const std::string& groupName, const std::string& key) const;
    std::string GetAssetBundleMd5(const std::string& groupName, const std::string& key) const;
    bool GetAssetBundleFromOutside(const std::string& key) const;
    std::string GetAssetBundleNameOutside(const std::string& key) const;
    VersionInfo Clone() const { return *this; }

private:
    const AssetBundleInfo* FindOrLog(const char* operation, const std::string& groupName,
                                     const std::string& key) const;
};
