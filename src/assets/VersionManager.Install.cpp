#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <set>

#include "assets/DownloadManager.h"
#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/AssetUtils.h"
#include "assets/formats/BundleKey.h"
#include "config/localization/LocalizationManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/FileReader.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

// How the bundles get into the player's folder. The record "Version.txt" is written before they are copied,
// so it proves nothing about them. Only two preferences do: one names the build whose bundles are all in
// place, the other tells how the folder looked when all of them were whole.

namespace {

constexpr const char* exportedKey = "InInitialPacketExported";
constexpr const char* wholeKey = "WholeBundles";
constexpr const char* patchLogName = "PatchLog.txt";

// A number of bytes and not of milliseconds, so that the same frame always shows the same picture.
constexpr std::uintmax_t comparedPerFrame = 8 << 20;

struct EngineVersion {
    int major = 0, middle = 0, minor = 0;

    explicit EngineVersion(std::string_view text) {
        VersionManager::GetEngineVersion(text, major, middle, minor);
    }
    auto operator<=>(const EngineVersion&) const = default;
    std::string Text() const { return fmt::format("{} {} {}", major, middle, minor); }
};

// Whether this build can't read the bundles that another one has left. Those from before 2020.3.34 had
// another form.
bool IsUnreadable(const VersionInfo& downloaded, const VersionInfo& builtIn) {
    const EngineVersion theirs(downloaded.EngineVersion), ours(builtIn.EngineVersion), newForm("2020.3.34");
    return downloaded.UniqueID.empty() || theirs.major != ours.major || (theirs < newForm && ours >= newForm);
}

std::string Md5Of(const std::string& bundleKey) {
    return AssetUtils::BuildFileMd5(FilePathTools::GetBundleLoadPath(bundleKey));
}

void Delete(const std::string& bundleKey) {
    std::error_code error;
    std::filesystem::remove(FilePathTools::GetBundleLoadPath(bundleKey), error);
    if (error) DebugUtil::LogError("{0}: {1}", bundleKey, error.message());
}

// Whether the player has no bundle of his own but the pack's file under a second name, as earlier games left
// it: whoever writes into one writes into both.
bool IsPackagedFile(const std::string& bundleKey) {
    std::error_code ignored;
    return std::filesystem::equivalent(FilePathTools::GetBundleLoadPath(bundleKey),
                                       FilePathTools::GetBundlePackagedPath(bundleKey), ignored);
}

// Different once a bundle or the record was written to, replaced, or brought back from an older copy.
std::string LookOfBundles() {
    std::set<std::string> files;
    std::error_code ignored;
    const std::string folder = FilePathTools::persistentDataPath_Platform();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, ignored))
        if (entry.path().extension() == ".ab" || entry.path().filename() == VersionManager::versionFileName)
            files.insert(fmt::format("{} {} {}", entry.path().string(), entry.file_size(ignored),
                                     entry.last_write_time(ignored).time_since_epoch().count()));
    return AssetUtils::CreateMD5(fmt::format("{}", fmt::join(files, "\n")));
}

// Whether there is anything in the player's folder beside the record.
bool HasBundles() {
    std::error_code ignored;
    const std::filesystem::directory_iterator folder(FilePathTools::persistentDataPath_Platform(), ignored);
    return std::ranges::any_of(folder, [](const auto& entry) {
        const auto name = entry.path().filename();
        return name != VersionManager::versionFileName && name != patchLogName;
    });
}

// A copy of packaged bundles, as the one who waits for it sees it.
struct PackagedCopy {
    bool isDone = false;
    bool isDiskFull = false;
    std::vector<std::string> copied;  // Once it is done.
};

void TellDiskIsFull() {
    const std::string words =
        LocalizationManager::Instance().GetLocalizedString("&key.UI_storage_full_notice_text");
    EventManager::Instance().Trigger<ConfirmWindowEvent>().Data({.DescString = words}).Trigger();
}

std::shared_ptr<PackagedCopy> CopyPackaged(const std::vector<std::string>& bundleKeys) {
    const auto copy = std::make_shared<PackagedCopy>();
    copy->copied = bundleKeys;
    std::vector<std::string> fileNames;
    for (const std::string& key : bundleKeys) fileNames.push_back(key.substr(0, key.rfind(".ab")));
    DownloadManager::Instance().CopyBundleToDownloadFolder(
        FilePathTools::streamingAssetsPath_Platform(), FilePathTools::persistentDataPath_Platform(),
        fileNames, [copy] { copy->isDone = true; },
        [copy](const std::string& fileName, std::error_code error) {
            std::erase(copy->copied, fileName + ".ab");
            if (Utils::IsDiskFull(error) && !std::exchange(copy->isDiskFull, true)) TellDiskIsFull();
        },
        false);
    return copy;
}

}  // namespace

void VersionManager::GetEngineVersion(std::string_view text, int& major, int& middle, int& minor) {
    for (int* number : {&major, &middle, &minor}) {
        const std::string_view part = text.substr(0, text.find_first_of(".f"));
        if (!part.empty()) *number = 0;
        std::from_chars(part.data(), part.data() + part.size(), *number);
        text.remove_prefix(std::min(part.size() + 1, text.size()));
    }
}

bool VersionManager::SaveInitialVersionFileToDownloadPath() {
    return CreateFile(versionFileName, ReadBuiltInText());
}

// ---- After an update of the game itself ----

bool VersionManager::IsNeedPatchVersionAfterOverLayInstall() const {
    const auto downloaded = ReadDownloadedVersionFile();
    return !downloaded || downloaded->UniqueID.empty() ||
           downloaded->UniqueID != ReadBuiltInVersionFile().UniqueID;
}

// Before files go: should the game end before the new ones are there, the next start looks for them.
void VersionManager::ForgetInstallation() {
    Preferences::Delete(exportedKey);
    Preferences::Flush();
}

Routine VersionManager::PatchVersionAfterOverLayInstall() {
    DebugUtil::Log("PatchVersionAfterOverLayInstall begin");
    ForgetInstallation();

    VersionInfo builtIn = ReadBuiltInVersionFile();
    std::string report;
    if (const auto downloaded = ReadDownloadedVersionFile()) {
        report = EngineVersion(downloaded->EngineVersion).Text() + "\n" +
                 EngineVersion(builtIn.EngineVersion).Text() + "\n";
        if (IsUnreadable(*downloaded, builtIn)) {
            AssetUtils::Empty(FilePathTools::persistentDataPath_Platform());
            report +=
                "PatchVersionAfterOverLayInstall clear persistentDataPath_Platform because overlayinstall "
                "in old version.\n";
        } else {
            KeepMatchingBundles(*downloaded, builtIn);
        }
        CreateFile(versionFileName, builtIn.Text());
    } else {
        // Nobody knows what the bundles on the device are, so their bytes have to tell.
        std::vector<std::string> wrong;
        co_await FindWrongBundles(&builtIn, builtIn.GetAllBundles(), &wrong);
        for (const std::string& key : wrong) Delete(key);
        DebugUtil::Log("PatchVersionAfterOverLayInstall SaveInitialVersionFileToDownloadPath");
        SaveInitialVersionFileToDownloadPath();
    }
    if (!HasBundles())
        report += fmt::format("PatchVersionAfterOverLayInstall only {} exist.\n", versionFileName);
    DebugUtil::Log(report);
    CreateFile(patchLogName, report);
    co_await Start(CheckInInitialPacketExport(true));
    DebugUtil::Log("PatchVersionAfterOverLayInstall end");
}

// Bundles are read before plain files, so one that this build has as such would hide them.
static void DeleteWhatHidesPlainFiles(const VersionInfo& builtIn) {
    const std::filesystem::path& content = Program::Started().content;
    std::error_code ignored;
    for (const auto& file : std::filesystem::recursive_directory_iterator(content, ignored)) {
        const std::string key = BundleKey::OfAsset(file.path().lexically_relative(content).string());
        if (!builtIn.FindBundle(key) && FilePathTools::IsFileExists(key)) Delete(key);
    }
}

// Notes in the new record what is on the device already, and deletes what this build has differently. What it
// doesn't know stays: a room that the player has fetched is fetched only once.
void VersionManager::KeepMatchingBundles(const VersionInfo& downloaded, VersionInfo& builtIn) {
    DeleteWhatHidesPlainFiles(builtIn);
    for (auto group = builtIn.ResGroups.begin(); group != builtIn.ResGroups.end(); ++group) {
        const VersionItemInfo* before = downloaded.GetVersionItemInfo(group->first);
        std::vector<AssetBundleInfo> kept;
        for (const auto& [key, info] : group->second.AssetBundles) {
            if (!FilePathTools::IsFileExists(key)) continue;
            const AssetBundleInfo* known = before ? before->Find(key) : nullptr;
            const bool hasHash = known && !known->HashString.empty();
            if (hasHash ? known->HashString == info.HashString
                        : AssetUtils::HasMd5(FilePathTools::GetBundleLoadPath(key), info.Md5)) {
                kept.push_back(info);
                continue;
            }
            Delete(key);
            DebugUtil::Log(
                "PatchVersionAfterOverLayInstall delete : {0} group : {1} ,because with different md5", key,
                group->first);
        }
        for (AssetBundleInfo& info : kept) {
            info.State = AssetState::ExistInDownLoad;
            group.value().Refresh(info.AssetBundleName, info);
            DebugUtil::Log("PatchVersionAfterOverLayInstall sync : {0} group : {1}", info.AssetBundleName,
                           group->first);
        }
    }
}

// ---- The bundles that came with the game ----

std::vector<std::string> VersionManager::InitialPacket() {
    std::vector<std::string> keys;
    for (const BundleGroup& group : AssetConfigController::Instance().Groups)
        for (const bool inside : {true, false})
            for (const std::string& path : group.GetInInitialPacketPaths(inside))
                keys.push_back(path + ".ab");
    return keys;
}

static bool IsForThisDevice(const std::string& bundleKey) {
    return ResourcesManager::Instance().IsForThisDevice(bundleKey);
}

// What a complete installation is known by. A device that counts as a weak one from now on gets another.
static std::string NameOf(const VersionInfo& build) {
    return build.UniqueID + (ResourcesManager::Instance().IsSdVariant() ? " sd" : "");
}

// Nobody keeps both forms of an atlas. Where only the other one is here it stays, and is shown.
void VersionManager::DeleteOtherForms() const {
    for (const std::string& key : localVersionFile_.GetAllBundles()) {
        if (IsForThisDevice(key)) continue;
        std::string own = key;
        own.replace(own.rfind('/'), own.npos, key.ends_with("/sd.ab") ? "/hd.ab" : "/sd.ab");
        if (FilePathTools::IsFileExists(own)) Delete(key);
    }
}

// Which of these are missing or aren't what the record says.
Routine VersionManager::FindWrongBundles(const VersionInfo* record, std::vector<std::string> bundleKeys,
                                         std::vector<std::string>* wrong) {
    std::uintmax_t compared = 0;
    for (const std::string& key : bundleKeys) {
        const AssetBundleInfo* info = record->FindBundle(key);
        const std::string md5 = Md5Of(key);
        if (md5.empty()) {
            wrong->push_back(key);
            continue;
        }
        if (!info || info->Md5 != md5 || IsPackagedFile(key)) wrong->push_back(key);
        compared += std::filesystem::file_size(FilePathTools::GetBundleLoadPath(key));
        if (compared < comparedPerFrame) continue;
        compared = 0;
        co_await NextFrame();
    }
}

// What the game can't install again: the next update brings it.
Routine VersionManager::DeleteWrongDownloads(std::vector<std::string> packaged) {
    std::vector<std::string> fetched = localVersionFile_.GetAllBundles(), wrong;
    std::erase_if(fetched, [&](const std::string& key) {
        return !FilePathTools::IsFileExists(key) || std::ranges::count(packaged, key);
    });
    co_await FindWrongBundles(&localVersionFile_, std::move(fetched), &wrong);
    for (const std::string& key : wrong) Delete(key);
}

Routine VersionManager::CheckInInitialPacketExport(bool forceExport) {
    DebugUtil::Log("CheckInInitialPacketExport enter");
    // The game plays on with the bundles that it came with, and the next start tries again: not each door.
    if (isDiskFull_ && !forceExport) co_return;
    const VersionInfo builtIn = ReadBuiltInVersionFile();
    // While the player plays, each bundle is looked at when it is opened.
    const auto isWhole = [this] {
        return isLocalVersionFileLoaded_ || Preferences::GetText(wholeKey) == LookOfBundles();
    };
    if (!forceExport && Preferences::GetText(exportedKey) == NameOf(builtIn) && isWhole()) co_return;
    DebugUtil::Log("CheckInInitialPacketExport start");

    // What the player has fetched since may be newer than what came with the game, and stays.
    localVersionFile_ = ReadDownloadedVersionFile().value_or(builtIn);
    std::vector<std::string> bundleKeys = InitialPacket(), wrong;
    std::erase_if(bundleKeys, [](const std::string& key) { return !IsForThisDevice(key); });
    co_await DeleteWrongDownloads(bundleKeys);
    co_await FindWrongBundles(&localVersionFile_, std::move(bundleKeys), &wrong);

    const auto copy = CopyPackaged(wrong);
    while (!copy->isDone) {
        exportProgress_ = DownloadManager::Instance().CopyProgress();
        co_await NextFrame();
    }
    isDiskFull_ = copy->isDiskFull;
    DebugUtil::Log("Copy InitialPacket to download end");
    Record(builtIn, copy->copied);
    const bool isRecorded = copy->copied.empty() || SaveVersionFile();
    if (!isRecorded || copy->copied.size() < wrong.size()) co_return;
    DeleteOtherForms();
    Preferences::SetText(exportedKey, NameOf(builtIn));
    Preferences::SetText(wholeKey, LookOfBundles());
    DebugUtil::Log("CheckInInitialPacketExport finish");
}

void VersionManager::Uninstall() {
    ForgetInstallation();
    AssetUtils::Empty(FilePathTools::persistentDataPath_Platform());
    localVersionFile_ = ReadBuiltInVersionFile();
}

bool VersionManager::RestoreBundle(const std::string& bundleKey) {
    if (!isLocalVersionFileLoaded_ || !restored_.insert(bundleKey).second) return false;
    const std::string file = FilePathTools::GetBundleLoadPath(bundleKey);
    if (file.empty()) return false;
    const auto packaged = FileReader::Read(FilePathTools::GetBundlePackagedPath(bundleKey));
    if (!packaged) {
        Delete(bundleKey);
        return false;
    }
    if (!FilePathTools::HasRoomFor(packaged->size())) return false;
    DebugUtil::LogWarning("bundle {0} is missing or damaged and is installed again", bundleKey);
    // The record first: if the game ends in between, it must not claim the newer bundle that is lost.
    Record(ReadBuiltInVersionFile(), {bundleKey});
    if (!SaveVersionFile()) return false;
    try {
        FileWriter::Replace(file, *packaged);
        return true;
    } catch (const std::filesystem::filesystem_error& error) {
        DebugUtil::LogError("{0}", error.what());
        return false;
    }
}
