/*
 * Keeps two lists of bundles, the player's own record and the server's version file, and works out
 * from their difference what has to be fetched. Loading reads the record first and the server's
 * file after it; without a usable answer the built-in file stands in, and differing hashes then no
 * longer count. Fetched bundles wait beside their places until TakeUpdate writes the next record
 * and moves them in, the record last, so that InitImmediately can finish an interrupted update at
 * the next start.
 */
#include "assets/VersionManager.h"

#include <algorithm>
#include <filesystem>

#include "assets/FilePathTools.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/AssetUtils.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/FileReader.h"
#include "engine/data/FileWriter.h"
#include "engine/data/NumberIn.h"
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
    // A next record that is still there means that an update was decided but not finished. It is
    // finished before the player's record is read; if that fails, the file stays for another
    // start.
    if (const auto next = ReadDownloadedVersionFile(nextVersionFileName)) FinishUpdate(*next);
    // Holds the place until LoadLocalVersionFile has read the player's own;
    // isLocalVersionFileLoaded_ stays false until then.
    localVersionFile_ = ReadBuiltInVersionFile();
    OfflineMode = !HasResServer();
}

std::string VersionManager::ReadBuiltInText() {
    if (auto text = Resources::Read("versionfile/Version", ResourceKind::Table)) return std::move(*text);
    DebugUtil::LogError("the built-in version file is missing");
    return "{}";
}

VersionInfo VersionManager::ReadBuiltInVersionFile() {
    return VersionInfo::Parse(ReadBuiltInText()).value_or(VersionInfo());
}

std::optional<VersionInfo> VersionManager::ReadDownloadedVersionFile(const char* name) {
    const auto text = FileReader::Read(FilePathTools::GetBundleLoadPath(name));
    return text ? VersionInfo::Parse(*text) : std::nullopt;
}

// ---- Loading ----

void VersionManager::LoadVersionFile(std::function<void(bool)> callback) {
    if (IsVersionInfoValid()) return callback(true);
    Start(LoadLocalVersionFile([this, callback] { Start(LoadRemoteVersionFile(callback)); }));
}

Routine VersionManager::LoadLocalVersionFile(std::function<void()> callback) {
    auto downloaded = ReadDownloadedVersionFile();
    // Replaces the record in memory: what hasn't been written to disk is lost at a second load.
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
    DeleteOldParts();
    lastDownloadRemoteVersionTime_ = Clock::GameTime();
    return true;
}

void VersionManager::SetRemoteVersion(VersionInfo version, bool isStandIn) {
    remoteVersionFile_ = std::move(version);
    isRemoteStandIn_ = isStandIn;
}

bool VersionManager::IsVersionInfoValid() const {
    // A file taken at 1000 is good until just before 87400; from then on the server is asked
    // again. A time of -1 means never taken, or forgotten on purpose.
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
    if (const auto code = NumberIn<int>(text)) return *code;
    DebugUtil::LogWarning("version is not in proper format. err = {0}", text);
    return 0;
}

// ---- Comparing ----

AssetBundleInfo VersionManager::GetAssetBundleInfo(const std::string& bundleKey) const {
    const AssetBundleInfo* info = localVersionFile_.FindBundle(bundleKey);
    return info ? *info : AssetBundleInfo();
}

const VersionItemInfo* VersionManager::GetGroupVersion(const std::string& groupName) const {
    // Points into the record, so it mustn't be kept across a load or an update; null for an
    // unknown group.
    return localVersionFile_.GetVersionItemInfo(groupName);
}

bool VersionManager::IsOutdated(const AssetBundleInfo* local, const std::string& fileName,
                                std::string_view remoteHash) const {
    // The record alone isn't believed: a bundle whose file is gone is fetched again even when the
    // hashes agree.
    if (!local || !FilePathTools::IsFileExists(fileName)) return true;
    return !isRemoteStandIn_ && local->HashString != remoteHash;
}

OrderedMap<std::string> VersionManager::GetUpdateFilesDict(const std::string& groupName,
                                                           const std::string& bundleKey) const {
    if (!remoteVersionFile_) {
        DebugUtil::LogError("Version文件出错, there is no version file");
        return {};
    }
    const VersionItemInfo* local = localVersionFile_.GetVersionItemInfo(groupName);
    const VersionItemInfo* remote = remoteVersionFile_->GetVersionItemInfo(groupName);
    if (!local && !remote) {
        DebugUtil::LogError("远端和本地的version文件都不包含:{0} is in no version file", groupName);
        return {};
    }
    // The player's own group decides how it is updated, while he has one.
    if (!(local ? local : remote)->UpdateWholeGroup) return UpdateOfOneBundle(groupName, bundleKey);
    // From here on bundleKey plays no part. Of a group with a.ab and b.ab, where only b.ab has
    // another hash, the result is b.ab with its MD5; a player without the group gets both.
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
    // The player's bundle may go by another name for the same key. A name found here is taken to
    // mean that his group exists, which the Find below relies on.
    const std::string localName = localVersionFile_.GetAssetBundleByKeyAndName(groupName, bundleKey);
    const VersionItemInfo* local = localVersionFile_.GetVersionItemInfo(groupName);
    if (!localName.empty() && !IsOutdated(local->Find(localName), localName, hash)) return {};
    return {{name, md5}};
}

void VersionManager::RefreshRemoteToLocal(const std::vector<std::string>& bundleKeys) {
    if (!remoteVersionFile_) return DebugUtil::LogError("Version文件出错, there is no version file");
    Record(*remoteVersionFile_, bundleKeys);
    SaveVersionFile();
}

// Takes these bundles' entries over into the player's own version file.
void VersionManager::Record(const VersionInfo& from, const std::vector<std::string>& bundleKeys) {
    for (const auto& [groupName, group] : from.ResGroups) {
        for (const std::string& key : bundleKeys) {
            const AssetBundleInfo* info = group.Find(key);
            if (!info) continue;
            // A new group starts without bundles, not as a copy of the offered one, which would
            // claim bundles that aren't here.
            if (!localVersionFile_.GetVersionItemInfo(groupName))
                localVersionFile_.Add(groupName, {{}, group.Version, group.UpdateWholeGroup});
            localVersionFile_.ResGroups[groupName].Refresh(key, *info);
        }
    }
}

// ---- Updates ----

// Whether a bundle waits to go in, or is in its place: somebody else may have asked for it, too.
static bool HasArrived(const VersionInfo& offered, const std::string& bundleKey) {
    const AssetBundleInfo* info = offered.FindBundle(bundleKey);
    if (!info) return false;
    // The waiting path is built from the MD5, so a file being there is enough; one in its final
    // place has to be compared.
    return std::filesystem::exists(FilePathTools::GetBundleWaitPath(bundleKey, info->Md5)) ||
           AssetUtils::HasMd5(FilePathTools::GetBundleLoadPath(bundleKey), info->Md5);
}

bool VersionManager::TakeUpdate(const VersionInfo& offered, const std::vector<std::string>& bundleKeys) {
    // When the next update is known already, what has come of this one has gone.
    if (!std::ranges::all_of(bundleKeys, [&](const auto& key) { return HasArrived(offered, key); }))
        return false;
    // Kept for going back when writing or moving fails. If the next record was written by then, it
    // stays on disk, and the next start tries the moves again.
    VersionInfo before = localVersionFile_;
    Record(offered, bundleKeys);
    if (!CreateFile(nextVersionFileName, localVersionFile_.Text()) || !FinishUpdate(localVersionFile_)) {
        localVersionFile_ = std::move(before);
        return false;
    }
    // Told only now, so that listeners find the files and the record in place.
    for (const std::string& key : bundleKeys)
        EventManager::Instance()
            .Trigger<DownloadFileEvent>()
            .Data(key, DownloadFileEvent::Finished, "", 0)
            .Trigger();
    return true;
}

// Once the next record is written, the update is decided. Each step from there on can be taken again: whoever
// is killed in between finds the rest done at his next start.
bool VersionManager::FinishUpdate(const VersionInfo& next) {
    const auto move = [](const std::string& from, const std::string& to) {
        std::error_code error;
        std::filesystem::rename(from, to, error);
        // No file waiting means that the bundle isn't part of this update, or was moved before the
        // game was killed. An older file at the target is replaced by the renaming.
        const bool isDone = !error || error == std::errc::no_such_file_or_directory;
        if (!isDone) DebugUtil::LogError("{0}: {1}", to, error.message());
        return isDone;
    };
    // Say the game ends after two of three moves: at the next start those two find nothing waiting
    // and pass, and the third goes in.
    for (const auto& [name, group] : next.ResGroups)
        for (const auto& [key, info] : group.AssetBundles)
            if (!move(FilePathTools::GetBundleWaitPath(key, info.Md5), FilePathTools::GetBundleLoadPath(key)))
                return false;
    // The record goes last: until then the old one stays valid, and this renaming also removes the
    // sign of an open update.
    return move(FilePathTools::GetBundleLoadPath(nextVersionFileName),
                FilePathTools::GetBundleLoadPath(versionFileName));
}

// What waits of an update that was withdrawn, or followed by another one, would lie there for ever.
void VersionManager::DeleteOldParts() const {
    const std::string folder = FilePathTools::persistentDataPath_Platform() + "/";
    std::error_code ignored;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, ignored)) {
        const std::string file = entry.path(), name = file.substr(folder.size());
        const auto ending = name.rfind(".ab.");
        if (ending == name.npos) continue;
        // In ui/shop.ab.x1 the last .ab. is found at 7, so the first 10 characters are the key,
        // ui/shop.ab.
        const std::string key = name.substr(0, ending + 3);
        const AssetBundleInfo* info = remoteVersionFile_->FindBundle(key);
        // Whatever begins with the current waiting path stays, longer names included. Bundles that
        // the server's file doesn't know are left alone.
        const bool isOld = info && !file.starts_with(FilePathTools::GetBundleWaitPath(key, info->Md5));
        if (isOld) std::filesystem::remove(file, ignored);
    }
}

// ---- Addresses and names ----

std::string VersionManager::GetRemoteAssetBundleUrl(const std::string& bundleKey) const {
    const AssetBundleInfo* info = remoteVersionFile_ ? remoteVersionFile_->FindBundle(bundleKey) : nullptr;
    if (!info) return {};
    // With Version v1_0_3 and the key ui/shop.ab, the path is v1_0_3/ui/shop.ab before escaping.
    if (!info->FromOutside)
        return FilePathTools::AssetBundleDownloadPath() + "/" +
               StringUtils::EscapePathForAddress(remoteVersionFile_->Version + "/" + bundleKey);
    const auto& libraries = remoteVersionFile_->ResPublicLibraryCommits;
    // Bundles from outside lie on a library's own server. The library is found by its CustomName;
    // one that isn't listed gives an empty address.
    const auto library =
        std::ranges::find(libraries, info->AssetBundleNameOutside, &ResPublicLibraryCommit::CustomName);
    if (library == libraries.end()) return {};
    return library->GetResServerURL() + "/" + StringUtils::EscapePathForAddress(info->AssetBundlePathOutside);
}

std::string VersionManager::GetResDesplayVersion() const {
    if (!remoteVersionFile_) return "v0.0.0";
    // A copy, so that v1_0_3 becomes v1.0.3 for display while the addresses keep the underscores.
    std::string version = remoteVersionFile_->Version;
    std::ranges::replace(version, '_', '.');
    return version;
}

// ---- Writing ----

bool VersionManager::SaveVersionFile() const { return CreateFile(versionFileName, localVersionFile_.Text()); }

bool VersionManager::CreateFile(const std::string& name, const std::string& text) {
    const std::string file = FilePathTools::GetBundleLoadPath(name);
    DebugUtil::Log("write version:{0}", file);
    // A failed write becomes false, which TakeUpdate needs in order to take its record back.
    try {
        FileWriter::Replace(file, text + "\n");
        return true;
    } catch (const std::filesystem::filesystem_error& error) {
        DebugUtil::LogError("{0}", error.what());
        return false;
    }
}
