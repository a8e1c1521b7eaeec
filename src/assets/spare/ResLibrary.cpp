/*
 * Describes the bundles of rooms and Tovelings, with their paths here and on the server, and
 * builds the addresses to fetch them from. Each controller is read from its settings and makes its
 * infos from a path and its ResVersionCode. Looking up and refreshing the MD5s go through
 * FakeVersionInfos and compare paths in normalized form, so their spelling there may differ.
 */
#include "assets/spare/ResLibrary.h"

#include <algorithm>

#include "assets/FilePathTools.h"
#include "assets/formats/BundleKey.h"
#include "config/ConfigurationController.h"
#include "engine/data/Settings.h"
#include "util/StringUtils.h"

using BundleKey::NormalizePath;

// ---- Both libraries ----

const std::string& ResLibrary::ResServerURL() const {
    const bool isRelease = ConfigurationController::Instance().version == VersionStatus::RELEASE;
    // Whatever isn't RELEASE gets the beta server.
    return isRelease ? Res_Server_URL_Release : Res_Server_URL_Beta;
}

std::string ResLibrary::AssetBundleDownloadPath() const { return ResServerURL() + FilePathTools::targetName; }

static std::string PathInAddress(const BaseResFakeInfo& info) {
    return StringUtils::EscapePathForAddress(NormalizePath(info.DownloadABPath));
}

std::string ResLibrary::GetDownLoadUrl(const BaseResFakeInfo& info) const {
    return AssetBundleDownloadPath() + "/" + PathInAddress(info);
}

std::string ResLibrary::GetDownLoadUrlForInitial(const BaseResFakeInfo& info) const {
    // Takes the beta server in a release too, unlike GetDownLoadUrl.
    return Res_Server_URL_Beta + FilePathTools::targetName + "/" + PathInAddress(info);
}

const BaseResFakeInfo* ResLibrary::GetRoomResInfoByABPath(std::string_view abPath) const {
    // The first match counts. The pointer leads into FakeVersionInfos and is good only as long as
    // that element stays where it is; null means no match.
    const auto found =
        std::ranges::find(FakeVersionInfos, NormalizePath(abPath),
                          [](const BaseResFakeInfo& info) { return NormalizePath(info.LocalABPath); });
    return found == FakeVersionInfos.end() ? nullptr : &*found;
}

void ResLibrary::RefreshMd5(const std::map<std::string, BaseVersionFileItem>& items, bool isIos) {
    for (BaseResFakeInfo& info : FakeVersionInfos) {
        // Version and path both have to agree, so an item of another version changes nothing, and
        // an info without a match keeps the MD5 that it has.
        const auto item = std::ranges::find_if(items, [&](const auto& named) {
            return named.second.versionCode == info.VersionCode &&
                   NormalizePath(named.second.targetPath) == NormalizePath(info.TargetPath);
        });
        // The choice gives the member itself, not a copy: one of the two MD5s is set and the other
        // stays.
        if (item != items.end()) (isIos ? info.Md5Ios : info.Md5) = item->second.md5;
    }
}

// ---- Rooms ----

HomeRoomConfigController& HomeRoomConfigController::Instance() {
    // Read at the first call and then shared by all callers, who see each other's changes, such as
    // those of RefreshMd5.
    static auto instance = Settings::Read<HomeRoomConfigController>("Settings/HomeRoomConfigController");
    return instance;
}

BaseResFakeInfo HomeRoomConfigController::RoomResFakeInfo(const BaseFolderInfo& folder,
                                                          const std::string& itemName) const {
    BaseResFakeInfo info;
    info.InInitialPacket = folder.InInitialPacket;
    info.VersionCode = ResVersionCode;
    info.LocalABPath = folder.Path + "/" + itemName + ".ab";
    // With version 7, folder "home/a" and item "Room", the local path is "home/a/Room.ab" and the
    // other two are "7/home/a/Room.ab".
    info.DownloadABPath = info.TargetPath = std::to_string(ResVersionCode) + "/" + info.LocalABPath;
    const std::string item = NormalizePath(itemName);
    // An item needs the shared materials, a room those and the items of its own folder. This line
    // sets the whole list, so the next one has to add to it afterwards. Other names depend on
    // nothing.
    if (item == "item" || item == "room") info.DependenciesBundleNames = {"dummymaterial.ab"};
    if (item == "room") info.DependenciesBundleNames.push_back(NormalizePath(folder.Path + "/item.ab"));
    return info;
}

// ---- Tovelings ----

TovelingGameConfigController& TovelingGameConfigController::Instance() {
    static auto instance =
        Settings::Read<TovelingGameConfigController>("Settings/TovelingGameConfigController");
    return instance;
}

BaseResFakeInfo TovelingGameConfigController::TovelingGameFakeInfo(bool inInitialPacket,
                                                                   const std::string& localPath,
                                                                   const std::string& remotePath) const {
    BaseResFakeInfo info;
    info.InInitialPacket = inInitialPacket;
    info.VersionCode = ResVersionCode;
    info.LocalABPath = localPath + ".ab";
    // Here the path on the server is given apart from the local one: version 7 with "t/a" and
    // "u/a" gives "t/a.ab" here and "7/u/a.ab" there.
    info.DownloadABPath = info.TargetPath = std::to_string(ResVersionCode) + "/" + remotePath + ".ab";
    return info;
}
