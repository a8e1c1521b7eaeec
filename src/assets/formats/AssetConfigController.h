#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// A folder of assets that became a bundle.
struct BundleState {
    std::string Path;              // "Configs/Home"; see BundleKey.
    bool InInitialPacket = false;  // Comes with the game; others are fetched when they are wanted.
    // Bundles of a shared library: which one, and their place there.
    bool FromOutside = false;
    std::string NameOutside, GroupOutside, PathOutside;
    FIELDS(BundleState, Path, InInitialPacket, FromOutside, NameOutside, GroupOutside, PathOutside)
};

// Folders of assets that are updated by the same rule.
struct BundleGroup {
    std::string GroupName;
    std::string Version;
    int GroupIndex = 0;
    std::vector<BundleState> Paths;
    bool UpdateWholeAB = false;  // All bundles together, or each when it is wanted.
    FIELDS(BundleGroup, GroupName, Version, GroupIndex, Paths, UpdateWholeAB)

    // The bundles that come with the game, as paths in small letters without ending: the game's own, or those
    // of shared libraries.
    std::vector<std::string> GetInInitialPacketPaths(bool inside) const;
    // The paths of all bundles, as they stand here.
    std::vector<std::string> GetBundlePaths(bool inside) const;
    bool IsInInitialPacket(std::string_view bundleKey) const;
    std::vector<BundleState> GetOutsideBundles() const;
    std::vector<BundleState> GetInInitialPacketOutsideBundles() const;
    const BundleState* GetBundleByPathOutside(std::string_view bundleKey) const;
};

// The settings of the asset layer: which bundles there are, and with which key they are read.
struct AssetConfigController {
    static constexpr const char* AssetConfigPath = "Settings/AssetConfigController";

    std::string RootVersion = "v1_0_0", IOSRootVersion = "v1_0_0";
    std::string VersionCode = "1", IOSVersionCode = "1";  // Names the version file on the resource server.
    bool UseAssetBundle = false;
    bool CopyBundleToDownloadPath = false;
    bool ResPubLibraryUseAssetBundle = true;
    std::vector<BundleGroup> Groups;
    std::vector<std::string> ActivityResPaths;
    std::string EnhancedEncryptionSecret;  // Never logged.
    FIELDS(AssetConfigController, RootVersion, IOSRootVersion, VersionCode, IOSVersionCode, UseAssetBundle,
           CopyBundleToDownloadPath, ResPubLibraryUseAssetBundle, Groups, ActivityResPaths,
           EnhancedEncryptionSecret)

    bool LocalMode() const { return CopyBundleToDownloadPath; }
    bool BundleMode() const { return !CopyBundleToDownloadPath || UseAssetBundle; }
    // Whether no folder stands in two places.
    bool IsPathsNoRepetition() const;

    // Read from the built-in resources at first use.
    static AssetConfigController& Instance();
    // Reads it anew the next time, for tests that bring their own.
    static void Forget();
};

// The groups as they are written down, with patterns instead of folders. The packer works from a table of its
// own.
struct AssetConfigPrototype {
    static constexpr const char* AssetConfigPath = "Settings/AssetConfigPrototype";

    std::vector<BundleGroup> Groups;
    FIELDS(AssetConfigPrototype, Groups)
};

// What the groups of bundles are for, and their names in version files.
enum class GroupEnum {
    HomeUI,
    HomeData,
    HomeRoom,
    Config,
    LocalSpriteAtlas,
    RemoteSpriteAtlas,
    TileGameSpriteAtlas,
    TileGameCommon,
    Activity,
    RoomResBasic,
    RoomMaterial,
    RoomLocale
};

struct AssetBundleEnum {
    static const std::map<GroupEnum, std::string> GroupNames;
};
