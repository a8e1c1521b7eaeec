#include "assets/VersionManager.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iterator>

#include "assets/FilePathTools.h"
#include "assets/formats/AssetConfigController.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Resources.h"
#include "engine/time/Clock.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

namespace {

REGISTER_COMPONENT(VersionManager);

constexpr double downloadRemoteVersionCD = 86400;

}  // namespace

void VersionManager::InitImmediately() {
    localVersionFile_ = ReadBuiltInVersionFile();
    OfflineMode = !HasServer();
}

std::string VersionManager::ReadBuiltInText() {
    if (auto text = Resources::Read("versionfile/Version", ResourceKind::Table)) return std::move(*text);
    DebugUtil::LogError("the built-in version file is missing");
    return "{}";
}

VersionInfo VersionManager::ReadBuiltInVersionFile() {
    return VersionInfo::Parse(ReadBuiltInText()).value_or(VersionInfo());
}

std::optional<VersionInfo> VersionManager::ReadDownloadedVersionFile() {
    std::ifstream file(FilePathTools::GetBundleLoadPath(versionFileName), std::ios::binary);
    if (!file) return {};
    return VersionInfo::Parse(std::string(std::istreambuf_iterator(file), {}));
}

// ---- Loading ----

void VersionManager::LoadVersionFile(std::function<void(bool)> callback) {
    if (IsVersionInfoValid()) return callback(true);
    Start(LoadLocalVersionFile([this, callback] { Start(LoadRemoteVersionFile(callback)); }));
}

Routine VersionManager::LoadLocalVersionFile(std::function<void()> callback) {
    auto downloaded = ReadDownloadedVersionFile();
    localVersionFile_ = downloaded ? std::move(*downloaded) : ReadBuiltInVersionFile();
    isLocalVersionFileLoaded_ = true;
    callback();
    co_return;
}

Routine VersionManager::LoadRemoteVersionFile(std::function<void(bool)> callback) {
    if (OfflineMode) {
        SetRemoteVersion(ReadBuiltInVersionFile(), true);
        callback(true);
        co_return;
    }
    const std::string address = RemoteVersionFileAddress();
    auto answer = std::make_shared<std::optional<Response>>();
    RequestVersionFile(address, [answer](const Response& response) { *answer = response; });
    co_await Until([answer] { return answer->has_value(); });
    callback(TakeRemoteVersionFile(address, **answer));
}

bool VersionManager::TakeRemoteVersionFile(const std::string& address, const Response& response) {
    std::optional<VersionInfo> version;
    if (response.status == 0)
        DebugUtil::LogWarning("Response null. Server unreachable? Try again later. {0}", address);
    else if (!response.IsGood())
        DebugUtil::LogError("Unexpected response from server: {0}, StatusCode = {1}", address,
                            response.status);
    else
        version = VersionInfo::Parse(response.text);
    // A list of nothing would be believed for a day.
    if (!version || version->ResGroups.empty()) {
        SetRemoteVersion(ReadBuiltInVersionFile(), true);
        return false;
    }
    if (const auto common = StorageManager::Instance().GetStorage<StorageCommon>())
        common->ResVersion = version->Version;
    SetRemoteVersion(std::move(*version), false);
    lastDownloadRemoteVersionTime_ = Clock::GameTime();
    return true;
}

void VersionManager::SetRemoteVersion(VersionInfo version, bool isStandIn) {
    remoteVersionFile_ = std::move(version);
    isRemoteStandIn_ = isStandIn;
}

bool VersionManager::IsVersionInfoValid() const {
    return isLocalVersionFileLoaded_ && remoteVersionFile_ && lastDownloadRemoteVersionTime_ > 0 &&
           Clock::GameTime() - lastDownloadRemoteVersionTime_ < downloadRemoteVersionCD;
}

std::string VersionManager::RemoteVersionFileAddress() {
    return FilePathTools::AssetBundleDownloadPath() + "/" + RemoteVersionFileName();
}

std::string VersionManager::RemoteVersionFileName() {
    return "Version." + AssetConfigController::Instance().VersionCode + ".txt";
}

int VersionManager::GetVersionCode() {
    const std::string& text = AssetConfigController::Instance().VersionCode;
    int code = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), code);
    if (error == std::errc() && end == text.data() + text.size()) return code;
    DebugUtil::LogWarning("version is not in proper format. err = {0}", text);
    return 0;
}

// ---- Comparing ----

AssetBundleInfo VersionManager::GetAssetBundleInfo(const std::string& bundleKey) const {
    const AssetBundleInfo* info = localVersionFile_.FindBundle(bundleKey);
    return info ? *info : AssetBundleInfo();
}

const VersionItemInfo* VersionManager::GetGroupVersion(const std::string& groupName) const {
    return localVersionFile_.GetVersionItemInfo(groupName);
}

bool VersionManager::IsOutdated(const AssetBundleInfo* local, const std::string& fileName,
                                std::string_view remoteHash) const {
    if (!local || !FilePathTools::IsFileExists(fileName)) return true;
    return !isRemoteStandIn_ && StringUtils::Trimmed(local->HashString) != StringUtils::Trimmed(remoteHash);
}

OrderedMap<std::string> VersionManager::GetUpdateFilesDict(const std::string& groupName,
                                                           const std::string& bundleKey) const {
    if (!remoteVersionFile_) {
        DebugUtil::LogError("Version文件出错");
        return {};
    }
    const VersionItemInfo* local = localVersionFile_.GetVersionItemInfo(groupName);
    const VersionItemInfo* remote = remoteVersionFile_->GetVersionItemInfo(groupName);
    if (!local && !remote) {
        DebugUtil::LogError("远端和本地的version文件都不包含:{0}", groupName);
        return {};
    }
    // The player's own group decides how it is updated, while he has one.
    if (!(local ? local : remote)->UpdateWholeGroup) return UpdateOfOneBundle(groupName, bundleKey);
    OrderedMap<std::string> files;
    if (!remote) return files;
    for (const auto& [key, info] : remote->AssetBundles)
        if (!local || IsOutdated(local->Find(key), key, info.HashString)) files[key] = info.Md5;
    return files;
}

OrderedMap<std::string> VersionManager::UpdateOfOneBundle(const std::string& groupName,
                                                          const std::string& bundleKey) const {
    if (bundleKey.empty()) return {};
    const std::string name = remoteVersionFile_->GetAssetBundleByKeyAndName(groupName, bundleKey);
    const std::string hash = remoteVersionFile_->GetAssetBundleHash(groupName, name);
    const std::string md5 = remoteVersionFile_->GetAssetBundleMd5(groupName, name);
    if (name.empty()) return {};
    const std::string localName = localVersionFile_.GetAssetBundleByKeyAndName(groupName, bundleKey);
    const VersionItemInfo* local = localVersionFile_.GetVersionItemInfo(groupName);
    if (!localName.empty() && !IsOutdated(local->Find(localName), localName, hash)) return {};
    return {{name, md5}};
}

std::vector<std::string> VersionManager::GetUpdateFiles(const std::string& groupName,
                                                        const std::string& bundleKey) const {
    std::vector<std::string> keys;
    for (const auto& [key, md5] : GetUpdateFilesDict(groupName, bundleKey)) keys.push_back(key);
    return keys;
}

std::vector<std::string> VersionManager::GetFilesInGroup(const std::string& groupName) const {
    return localVersionFile_.GetAssetBundlesByKey(groupName);
}

void VersionManager::RefreshRemoteToLocal(const std::vector<std::string>& bundleKeys) {
    if (!remoteVersionFile_) return DebugUtil::LogError("Version文件出错");
    Record(*remoteVersionFile_, bundleKeys);
    SaveVersionFile();
}

void VersionManager::RefreshRemoteToLocal(const std::string& groupName, const std::string& bundleKey) {
    if (!remoteVersionFile_) return DebugUtil::LogError("Version文件出错");
    const VersionItemInfo* local = GetGroupVersion(groupName);
    if (!local) return;
    const VersionItemInfo* remote = remoteVersionFile_->GetVersionItemInfo(groupName);
    if (local->UpdateWholeGroup)
        localVersionFile_.ResGroups[groupName].Refresh(remote ? remote->AssetBundles
                                                              : OrderedMap<AssetBundleInfo>());
    else if (remote && remote->Find(bundleKey))
        localVersionFile_.ResGroups[groupName].Refresh(bundleKey, *remote->Find(bundleKey));
    else
        return DebugUtil::LogError("远端没有资源:{0}", bundleKey);
    SaveVersionFile();
}

// Takes these bundles' entries over into the player's own version file.
void VersionManager::Record(const VersionInfo& from, const std::vector<std::string>& bundleKeys) {
    for (const auto& [groupName, group] : from.ResGroups) {
        for (const std::string& key : bundleKeys) {
            const AssetBundleInfo* info = group.Find(key);
            if (!info) continue;
            if (!localVersionFile_.GetVersionItemInfo(groupName))
                localVersionFile_.Add(groupName, {{}, group.Version, group.UpdateWholeGroup});
            localVersionFile_.ResGroups[groupName].Refresh(key, *info);
        }
    }
}

// ---- Addresses and names ----

std::string VersionManager::GetRemoteAssetBundleUrl(const std::string& bundleKey) const {
    const AssetBundleInfo* info = remoteVersionFile_ ? remoteVersionFile_->FindBundle(bundleKey) : nullptr;
    if (!info) return {};
    if (!info->FromOutside)
        return FilePathTools::AssetBundleDownloadPath() + "/" +
               StringUtils::EscapePathForAddress(remoteVersionFile_->Version + "/" + bundleKey);
    const auto& libraries = remoteVersionFile_->ResPublicLibraryCommits;
    const auto library =
        std::ranges::find(libraries, info->AssetBundleNameOutside, &ResPublicLibraryCommit::CustomName);
    if (library == libraries.end()) return {};
    return library->GetResServerURL() + "/" + StringUtils::EscapePathForAddress(info->AssetBundlePathOutside);
}

std::string VersionManager::GetResRootVersion() const {
    return remoteVersionFile_ ? remoteVersionFile_->Version : "";
}

std::string VersionManager::GetResDesplayVersion() const {
    if (!remoteVersionFile_) return "v0.0.0";
    std::string version = remoteVersionFile_->Version;
    std::ranges::replace(version, '_', '.');
    return version;
}

// ---- Writing ----

bool VersionManager::SaveVersionFile() const { return CreateFile(versionFileName, localVersionFile_.Text()); }

bool VersionManager::CreateFile(const std::string& name, const std::string& text) {
    const std::string file = FilePathTools::GetBundleLoadPath(name);
    DebugUtil::Log("write version:{0}", file);
    try {
        FileWriter::Replace(file, text + "\n");
        return true;
    } catch (const std::filesystem::filesystem_error& error) {
        DebugUtil::LogError("{0}", error.what());
        return false;
    }
}
