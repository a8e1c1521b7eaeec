#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// Rooms and Tovelings are also published by themselves, on servers of their own, for other games to share.
// These are the settings of such a library: where it lies, and which bundles it has. The game itself doesn't
// read them; they are for the tools that publish.

// A folder below the library.
struct BaseFolderInfo {
    std::string Path;
    bool InInitialPacket = false;  // Comes with the game.
    FIELDS(BaseFolderInfo, Path, InInitialPacket)
};

// One line of the library's version file.
struct BaseVersionFileItem {
    std::string batchName, sourcePath, targetPath, md5;
    int versionCode = 0;
    FIELDS(BaseVersionFileItem, batchName, sourcePath, targetPath, md5, versionCode)
};

// One bundle: its place on the server and in the game.
struct BaseResFakeInfo {
    std::string DownloadABPath, LocalABPath;
    bool InInitialPacket = false;
    int VersionCode = 0;
    std::string Md5, Md5Ios;
    std::string TargetPath;  // As the version file has it.
    std::vector<std::string> DependenciesBundleNames;
    FIELDS(BaseResFakeInfo, DownloadABPath, LocalABPath, InInitialPacket, VersionCode, Md5, Md5Ios,
           TargetPath, DependenciesBundleNames)

    const std::string& GetPlatformMd5() const { return Md5; }
};

// What the settings of both libraries have in common.
struct ResLibrary {
    std::string VersionFileName;
    std::string Res_Server_URL_Release, Res_Server_URL_Beta;  // With "/" at their end.
    int ResVersionCode = 0;
    std::vector<BaseResFakeInfo> FakeVersionInfos;

    const std::string& ResServerURL() const;
    std::string AssetBundleDownloadPath() const;
    // Where a bundle is fetched from. Those that come with the game are always taken from the beta server.
    std::string GetDownLoadUrl(const BaseResFakeInfo& info) const;
    std::string GetDownLoadUrlForInitial(const BaseResFakeInfo& info) const;

    // The bundle at this place in the game, whatever its case; none when the library lacks it.
    const BaseResFakeInfo* GetRoomResInfoByABPath(std::string_view abPath) const;
    // Takes over the MD5s of a version file, for the bundles that it names with the same version.
    void RefreshMd5(const std::map<std::string, BaseVersionFileItem>& items, bool isIos);
};

struct HomeRoomConfigController : ResLibrary {
    HomeRoomConfigController() { VersionFileName = "pathfile/pathfile_scene.json"; }

    std::vector<BaseFolderInfo> RoomFolderInfos;
    std::vector<std::string> RoomChildFolders = {"2DRes", "Item", "Room"};
    bool UseCommonAnimator = false;
    FIELDS(HomeRoomConfigController, VersionFileName, Res_Server_URL_Release, Res_Server_URL_Beta,
           RoomFolderInfos, RoomChildFolders, UseCommonAnimator, ResVersionCode, FakeVersionInfos)

    static HomeRoomConfigController& Instance();
    // The bundle of one of a room's folders, "Item" or "Room".
    BaseResFakeInfo RoomResFakeInfo(const BaseFolderInfo& folder, const std::string& itemName) const;
};

// Where a Toveling's bundle lies in the game and in the library.
struct TovelingFolderInfo {
    std::string LocalPath, RemotePath;
    FIELDS(TovelingFolderInfo, LocalPath, RemotePath)
};

// The numbers of one Toveling in the game and in the library.
struct TovelingMapInfo {
    int LocalId = 0, RemoteId = 0;
    bool InInitialPacket = false;
    FIELDS(TovelingMapInfo, LocalId, RemoteId, InInitialPacket)
};

struct TovelingGameConfigController : ResLibrary {
    TovelingGameConfigController() { VersionFileName = "pathfile/pathfile_toveling.json"; }

    std::vector<TovelingFolderInfo> FolderPaths;
    std::vector<TovelingMapInfo> MapInfos;
    FIELDS(TovelingGameConfigController, VersionFileName, Res_Server_URL_Release, Res_Server_URL_Beta,
           FolderPaths, MapInfos, ResVersionCode, FakeVersionInfos)

    static TovelingGameConfigController& Instance();
    BaseResFakeInfo TovelingGameFakeInfo(bool inInitialPacket, const std::string& localPath,
                                         const std::string& remotePath) const;
};
