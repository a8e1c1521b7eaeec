/*
 * Fetches pieces from the server, reads them into shared AssetData and hands them out through
 * ResObject handles. LoadWith looks into _allRes_ first. Otherwise Download finds the file in
 * g_pathFile, asks for the text with its MD5 and has DownloadManager fetch it; then the reader
 * runs and _allRes_ keeps the result. The table has to be filled before pieces can be found, which
 * DownPathFile does. A routine started in Created gives up unused assets from time to time.
 */
#include "assets/spare/NewDecoAssetManager.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <vector>

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/FilePathTools.h"
#include "assets/ForeignPicture.h"
#include "assets/ResourcesManager.h"
#include "assets/formats/AssetUtils.h"
#include "assets/formats/BundleKey.h"
#include "assets/spare/CustomDownloadSubsystem.h"
#include "engine/data/Bundle.h"
#include "engine/data/FileReader.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/StringUtils.h"

namespace {

REGISTER_COMPONENT(NewDecoAssetManager);

constexpr float cleanInterval = 3;  // Seconds.
// So many unused assets survive a cleaning, and a piece that is shown again soon needn't be read
// anew.
constexpr int savedAssetOnClean = 3;

// The file of a piece; empty, with a line in the log, when there is none or its path is no good.
std::string FileOf(const std::string& resKey) {
    const auto& files = GlobalData::g_pathFile.DicPathFile;
    // The name is normalized for this table, but _allRes_ takes it as given: two spellings lead to
    // one file and yet to two entries there.
    const auto found = files.find(BundleKey::NormalizePath(resKey));
    if (found == files.end() || found->second.path.empty()) {
        DebugUtil::LogWarning("缺少资源: {0} is missing", resKey);
        return {};
    }
    const std::string& path = found->second.path;
    // The load path serves as a test here. What is returned is the path from the table, which the
    // readers resolve again.
    return FilePathTools::GetBundleLoadPath(path).empty() ? "" : path;
}

// Beside each file the server has a text with its MD5.
std::string Md5Address(const std::string& filePath) {
    // The ending is replaced, not added to: "ui/sofa.ab" has its MD5 in "ui/sofa.txt".
    const std::string text = std::filesystem::path(filePath).replace_extension(".txt");
    return FilePathTools::AssetBundleDownloadPath() + "/" + PathManager::dynSubPath + "/" +
           StringUtils::EscapePathForAddress(text);
}

std::string ReadFile(const std::string& filePath) {
    return FileReader::Read(FilePathTools::GetBundleLoadPath(filePath)).value_or("");
}

// A bundle's one asset is called as its file: "ui/sofa.ab" holds "ui/sofa/sofa".
std::string AssetIn(const std::string& bundleFilePath) {
    const std::filesystem::path folder = std::filesystem::path(bundleFilePath).replace_extension();
    return (folder / folder.filename()).string();
}

bool ReadPathFile() {
    try {
        // Assigned after the reading has worked, so a text that throws leaves the earlier table in
        // place.
        GlobalData::g_pathFile = Json::Read<PathFile>(ReadFile(PathManager::dynPathFile));
        DebugUtil::Log("end load pathfile");
        return true;
    } catch (const std::exception& error) {
        DebugUtil::LogError("{0}: {1}", PathManager::dynPathFile, error.what());
        return false;
    }
}

template <class T>
std::shared_ptr<AssetData> Hold(std::shared_ptr<const T> asset) {
    // Null stays null, by which LoadWith knows that the reading has failed.
    if (!asset) return nullptr;
    const auto data = std::make_shared<AssetData>();
    data->asset = std::move(asset);
    return data;
}

std::shared_ptr<AssetData> ReadTemplate(const std::string& filePath) {
    return Hold(ResourcesManager::Instance().LoadResource<SceneObject>(AssetIn(filePath), false));
}

std::shared_ptr<AssetData> ReadPicture(const std::string& filePath) {
    const bool isBundle = filePath.ends_with(".ab");
    const auto bytes =
        isBundle ? Resources::Read(AssetIn(filePath) + ".png", ResourceKind::Picture) : ReadFile(filePath);
    // A picture that couldn't be read is decoded as empty bytes; without a texture the reader
    // gives null.
    const auto texture = ForeignPicture::Decode(bytes.value_or(""));
    return texture ? Hold(std::make_shared<const Sprite>(Sprite::Whole(texture))) : nullptr;
}

}  // namespace

void NewDecoAssetManager::Created() {
    ClearDownloadDir();
    DownloadManager::Instance().SetMaxDownloadsCount(4);
    Start(CleanNowAndThen());
}

// ---- Files ----

void NewDecoAssetManager::Download(const std::string& resKey, std::function<void(bool ok)> callback) {
    const std::string filePath = FileOf(resKey);
    if (filePath.empty()) return callback(false);
    // A file that is here is taken without asking for its MD5. One left from an earlier run would
    // pass as well, which is why Created has to clear the folders before anything is loaded.
    if (FilePathTools::IsFileExists(filePath)) return callback(true);
    const auto answered = [=, this](bool ok, const std::string& md5) {
        if (ok)
            DownResources(filePath, md5, callback);
        else
            callback(false);
    };
    CustomDownloadSubsystem::Instance().Download(Md5Address(filePath), Bound(this, answered));
}

void NewDecoAssetManager::DownResources(const std::string& filePath, const std::string& md5,
                                        std::function<void(bool ok)> callback) {
    const auto ended = [callback](const DownloadInfo& file) {
        if (file.result != DownloadResult::Success) DebugUtil::Log("下载失败, the download has failed");
        callback(file.result == DownloadResult::Success);
    };
    DownloadManager::Instance().DownloadInSeconds(PathManager::dynSubPath, filePath, md5, ended);
}

void NewDecoAssetManager::DownPathFile(std::function<void(bool ok)> callback) {
    const std::string file = PathManager::dynPathFile;
    const auto answered = [=, this](bool ok, std::string md5) {
        // White space, such as a line break at the end, would spoil the comparison with the MD5.
        // The letter is unsigned because isspace takes no negative values.
        std::erase_if(md5, [](unsigned char letter) { return std::isspace(letter); });
        if (!ok) return callback(false);
        // A table that hasn't changed is read from the device. Otherwise it is fetched first, and
        // the answer is good only if it both came and could be read.
        if (AssetUtils::HasMd5(FilePathTools::GetBundleLoadPath(file), md5)) return callback(ReadPathFile());
        DownResources(file, md5, [callback](bool ok) { callback(ok && ReadPathFile()); });
    };
    CustomDownloadSubsystem::Instance().Download(Md5Address(file), Bound(this, answered));
}

void NewDecoAssetManager::ClearDownloadDir() {
    for (const char* folder : {"/ui/remotedyn", "/scene/remotedyn"})
        FilePathTools::DeleteDirectory(FilePathTools::persistentDataPath_Platform() + folder, true);
    // Later loads then go through the files again. This gives up the map's share; an asset lives
    // on while somebody else holds a pointer to it.
    _allRes_.clear();
}

// ---- Assets ----

std::shared_ptr<ResObject> NewDecoAssetManager::Load(const std::string& resKey, Answer callback) {
    return LoadWith(&ReadTemplate, resKey, std::move(callback));
}

std::shared_ptr<ResObject> NewDecoAssetManager::LoadJpeg(const std::string& resKey, Answer callback) {
    return LoadWith(&ReadPicture, resKey, std::move(callback));
}

// Load and LoadJpeg differ just in the reader but share _allRes_, so a name has to stay with one
// of them: whatever was read first is what both hand out.
std::shared_ptr<ResObject> NewDecoAssetManager::LoadWith(Reader read, const std::string& resKey,
                                                         Answer callback) {
    const auto handle = std::make_shared<ResObject>([callback](ResObject& object) { callback(&object); });
    if (const auto known = _allRes_.find(resKey); known != _allRes_.end()) {
        handle->Load(known->second);
        return handle;
    }
    // Held weakly, since the request mustn't keep the handle alive: letting go of it is how a
    // caller withdraws.
    const std::weak_ptr<ResObject> waiting = handle;
    const auto arrived = [=, this](bool ok) {
        const auto object = waiting.lock();
        // The file has been fetched by now and stays on the device, but it isn't read for a handle
        // that nobody wants.
        if (!object || object->Disposed()) return;
        // Others may have waited for the same file.
        const auto known = _allRes_.find(resKey);
        // An asset that another request has stored counts even when this download failed. The file
        // is read only if there is none and the download went well.
        const auto asset = known != _allRes_.end() ? known->second : ok ? read(FileOf(resKey)) : nullptr;
        if (!asset) return callback(nullptr);
        // CleanUnusedAsset erases by this name, so it has to equal the key in the map.
        asset->resKey = resKey;
        // Stored before it is handed over, so a callback that asks for the same piece finds it.
        _allRes_[resKey] = asset;
        object->Load(asset);
    };
    // For a file that is here already the answer comes inside this call; the local `handle` keeps
    // the weak pointer good until then.
    Download(resKey, Bound(this, arrived));
    return handle;
}

void NewDecoAssetManager::LoadDummyMaterialAssetBundle() {
    const std::string filePath = FileOf(PathManager::DummyMaterialBundleName);
    if (filePath.empty()) return;
    // Nothing is fetched here: the file has to be on the device before.
    ResourcesManager::Instance().AssetBundleCache.AddAssetBundle(
        BundleKey::NormalizePath(filePath), Bundle::Open(FilePathTools::GetBundleLoadPath(filePath)));
}

Routine NewDecoAssetManager::CleanNowAndThen() {
    while (true) {
        co_await Seconds(cleanInterval);
        CleanUnusedAsset(savedAssetOnClean);
    }
}

void NewDecoAssetManager::CleanUnusedAsset(int saveCount) {
    std::vector<std::shared_ptr<AssetData>> unused;
    for (const auto& [key, asset] : _allRes_)
        if (asset->refCount < 1) unused.push_back(asset);
    if (std::ssize(unused) <= saveCount) return;
    std::ranges::sort(unused, [](const auto& a, const auto& b) { return ByLastUsingTime()(*a, *b); });
    // Those to keep stand at the end of the order and are cut off the list: of 5 unused with
    // saveCount 3, the first 2 remain and are erased.
    unused.resize(unused.size() - std::size_t(saveCount));
    // `unused` has a share of each asset, so the name stays readable while its entry goes.
    for (const auto& asset : unused) _allRes_.erase(asset->resKey);
    // Reached only when there were more than saveCount, so a cleaning with nothing to do leaves
    // the caches alone.
    ResourcesManager::Instance().UnLoadAllCache();
}
