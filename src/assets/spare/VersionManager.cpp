/*
 * Keeps the local and the remote version file in step: it lists what has to be updated, takes over
 * remote entries and saves the result. Protect mode replaces both with the file built into the
 * game, optionally merged with entries from another one, and lasts until EndProtect.
 * SaveVersionFile follows each change that is made to the entries here.
 */
#include "assets/VersionManager.h"

#include <utility>

#include "assets/FilePathTools.h"
#include "util/DebugUtil.h"

constexpr double protectedSince = 900;  // Counts as a day from there.

std::vector<std::string> VersionManager::GetUpdateFiles(const std::string& groupName,
                                                        const std::string& bundleKey) const {
    std::vector<std::string> keys;
    for (const auto& [key, md5] : GetUpdateFilesDict(groupName, bundleKey)) keys.push_back(key);
    return keys;
}

std::vector<std::string> VersionManager::GetFilesInGroup(const std::string& groupName) const {
    return localVersionFile_.GetAssetBundlesByKey(groupName);
}

void VersionManager::RefreshRemoteToLocal(const std::string& groupName, const std::string& bundleKey) {
    if (!remoteVersionFile_) return DebugUtil::LogError("Version文件出错, there is no version file");
    const VersionItemInfo* local = GetGroupVersion(groupName);
    if (!local) return;
    const VersionItemInfo* remote = remoteVersionFile_->GetVersionItemInfo(groupName);
    // A group marked UpdateWholeGroup is taken over complete, whatever bundleKey says; otherwise
    // just that one bundle is. A group that the local file lacks has ended the call before this,
    // without an error line.
    if (remote && local->UpdateWholeGroup)
        localVersionFile_.ResGroups[groupName].Refresh(remote->AssetBundles);
    else if (remote && remote->Find(bundleKey))
        localVersionFile_.ResGroups[groupName].Refresh(bundleKey, *remote->Find(bundleKey));
    else
        return DebugUtil::LogError("远端没有资源:{0}, the server has no such bundle in {1}", bundleKey,
                                   groupName);
    SaveVersionFile();
}

std::string VersionManager::GetResRootVersion() const {
    return remoteVersionFile_ ? remoteVersionFile_->Version : "";
}

std::optional<VersionInfo> VersionManager::LoadVersionFileInDownloadPath() {
    DebugUtil::Log("LoadVersionFileInDownloadPath: {0}", FilePathTools::GetBundleLoadPath(versionFileName));
    return ReadDownloadedVersionFile();
}

bool VersionManager::IsNeedCopyFilesToDownloadPath() {
    DebugUtil::Log("Start IsNeedCopyFilesToDownloadPath");
    const auto downloaded = ReadDownloadedVersionFile();
    // A missing file counts as different, and so does a newer one: the versions are compared for
    // equality, not for order.
    return !downloaded || downloaded->Version != ReadBuiltInVersionFile().Version;
}

bool VersionManager::IsFirstInstall() const { return !FilePathTools::IsFileExists(versionFileName); }

void VersionManager::CheckAppVersionSync(std::function<void(AppUpdateResult)> callback) {
    if (IsAppVersionKnown()) return callback(versionStatus_);
    AskForAppVersion(std::move(callback), {});
}

void VersionManager::StartProtect() {
    lastCheckAppVersionTime_ = lastDownloadRemoteVersionTime_ = protectedSince;
    localVersionFile_ = ReadBuiltInVersionFile();
    isLocalVersionFileLoaded_ = true;
    SetRemoteVersion(ReadBuiltInVersionFile(), true);
    SaveVersionFile();
    ProtectMode = true;
}

void VersionManager::StartProtectAndMergeDownloadedVersions(const VersionInfo& file) {
    StartProtect();
    // StartProtect must come first, as it sets the remote file that is dereferenced here. Built-in
    // entries win: if they have bundle a and the given file has a and b, a stays as it is and b is
    // added. Both files get the same additions, so they stay alike.
    for (VersionInfo* version : {&localVersionFile_, &*remoteVersionFile_}) {
        for (const auto& [name, group] : file.ResGroups) {
            if (!version->GetVersionItemInfo(name)) version->Add(name, group);
            for (const auto& [key, info] : group.AssetBundles)
                if (!version->ResGroups[name].Find(key)) version->ResGroups[name].Refresh(key, info);
        }
    }
    SaveVersionFile();
}

void VersionManager::EndProtect() {
    lastCheckAppVersionTime_ = lastDownloadRemoteVersionTime_ = -1;
    ProtectMode = false;
    EndOfflineMode();
}
