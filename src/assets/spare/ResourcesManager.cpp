/*
 * Switches between bundles and plain files, loads assets and atlases without holding up the frame,
 * and opens bundles after those they need. A load by path waits in BringIn, which joins the
 * routine that OpenSoon keeps in opening_, and then takes the asset from the bundle in
 * AssetBundleCache. requestRemain_ says how many more file requests may run at once. The routines
 * take their arguments by value, since the caller's strings may be gone when they resume.
 */
#include "assets/ResourcesManager.h"

#include <filesystem>
#include <utility>

#include "assets/FilePathTools.h"
#include "assets/VersionManager.h"
#include "assets/formats/BundleKey.h"
#include "engine/data/Bundle.h"
#include "engine/data/PlainFiles.h"
#include "util/DebugUtil.h"

// ---- Plain files ----

void ResourcesManager::SetUseAssetBundle(bool isUsed) {
    // Without that folder the switch is refused before anything has changed. Otherwise the caches
    // are emptied at the end, since they may hold assets of the other source.
    const std::string plainFiles = FilePathTools::PlainFilesPath();
    if (!isUsed && !std::filesystem::is_directory(plainFiles))
        return DebugUtil::LogError("{0} has no plain files", plainFiles);
    useAssetBundle_ = isUsed;
    if (isUsed)
        ReadBundles();
    else
        Resources::SetBundles({});
    Resources::SetFolderBefore(isUsed ? "" : plainFiles);
    AssetBundleCache.Clear();
    ForgetAssets();
}

void ResourcesManager::RegisterTypeSuffix(ResourceKind kind, std::vector<std::string> suffixes) {
    Resources::AddEndings(kind, std::move(suffixes));
}

// ---- Loading without holding up the picture ----

template <class T>
void ResourcesManager::LoadResourceAsync(const std::string& path,
                                         Callback<std::shared_ptr<const T>> OnFinished, bool isAddCache) {
    // A cached asset is handed over before this returns, any other in a later frame: callers must
    // cope with both.
    if (auto cached = FindInCache<T>(path)) return OnFinished(std::move(cached));
    TryClearCache();
    Start(LoadSoon<T>(path, std::move(OnFinished), isAddCache));
}

template <class T>
Routine ResourcesManager::LoadSoon(std::string path, Callback<std::shared_ptr<const T>> OnFinished,
                                   bool isAddCache) {
    const std::string key = BundleKey::OfAsset(path);
    // When the bundle is open already, this pointer keeps it alive during the wait, even if the
    // cache lets go of it. Otherwise Peek fetches it afterwards.
    auto bundle = AssetBundleCache.GetAssetBundle(key);
    co_await BringIn(key);
    if (!bundle) bundle = AssetBundleCache.Peek(key);
    OnFinished(LoadFrom<T>(std::move(bundle), path, isAddCache));
}

template <class T>
void ResourcesManager::LoadFromAssetBundle(std::shared_ptr<const Bundle> bundle, const std::string& assetName,
                                           Callback<std::shared_ptr<const T>> callback) {
    if (!bundle) DebugUtil::LogError("LoadFromAssetBundle error: null, bundle = null");
    Start(LoadHeld<T>(std::move(bundle), assetName, std::move(callback)));
}

// Nobody else knows where its assets lie, so they get a folder of their own.
template <class T>
Routine ResourcesManager::LoadHeld(std::shared_ptr<const Bundle> bundle, std::string assetName,
                                   Callback<std::shared_ptr<const T>> callback) {
    // Each call takes a new number, so equal asset names from two bundles don't meet: after number
    // 4, "door" gets the path "held bundle 5/door".
    const std::string folder = "held bundle " + std::to_string(++heldBundles_);
    co_await NextFrame();
    callback(bundle ? LoadFrom<T>(std::move(bundle), folder + "/" + assetName, false) : nullptr);
}

#define LOADS(T)                                                                                           \
    template void ResourcesManager::LoadResourceAsync(const std::string&,                                  \
                                                      Callback<std::shared_ptr<const T>>, bool);           \
    template void ResourcesManager::LoadFromAssetBundle(std::shared_ptr<const Bundle>, const std::string&, \
                                                        Callback<std::shared_ptr<const T>>);
LOADS(SceneObject)
LOADS(std::string)

void ResourcesManager::ReleaseRes(const std::string& path) {
    // The bundle is let go once per cached asset: a second release of the same path erases nothing
    // and so leaves the bundle alone.
    if (dicCacheObject_.erase(BundleKey::NormalizePath(path)) > 0)
        AssetBundleCache.Unload(BundleKey::OfAsset(path));
}

// ---- Atlases by their path ----

bool ResourcesManager::LoadSpriteAtlas(const std::string& atlasPath) {
    const std::string name = FilePathTools::GetFileName(atlasPath);
    const auto loaded = loadedAtlasDict_.find(name);
    // The prefixes are tried in order and the first hit decides, whatever LoadAtlasForm then
    // returns. Paths tell apart atlases that share a file name.
    for (const std::string& prefix : atlasPrefixList_) {
        const std::string path = prefix + WithForm(atlasPath);
        // Each look into the bundle would count as one more user of it.
        const bool isLoaded = loaded != loadedAtlasDict_.end() && loaded->second.contains(path);
        if (isLoaded || Resources::Exists(path, ResourceKind::Atlas)) return LoadAtlasForm(name, path);
    }
    DebugUtil::LogError("there is no atlas {0}", WithForm(atlasPath));
    return false;
}

void ResourcesManager::LoadSpriteAtlasAsync(const std::string& atlasPath, Callback<bool> callback) {
    Start(LoadAtlasSoon(atlasPath, std::move(callback)));
}

Routine ResourcesManager::LoadAtlasSoon(std::string atlasPath, Callback<bool> callback) {
    // A copy, because the list may change while this waits. The bundles come in one after another,
    // so three prefixes take three frames at least.
    const std::vector<std::string> prefixes = atlasPrefixList_;
    for (const std::string& prefix : prefixes) co_await BringIn(BundleKey::OfAsset(prefix + atlasPath));
    callback(LoadSpriteAtlas(atlasPath));
}

const Sprite* ResourcesManager::GetSprite(const std::string& atlasPath, const std::string& spriteName) {
    if (!LoadSpriteAtlas(atlasPath)) return nullptr;
    return Atlases::Find(FilePathTools::GetFileName(atlasPath) + "/" + spriteName);
}

void ResourcesManager::UnloadSpriteAtlasByName(const std::string& atlasName) {
    const std::string name = FilePathTools::GetFileName(atlasName);
    Atlases::Unload(name);
    // Must go together with the atlas itself: a path left here would pass for loaded, and
    // LoadSpriteAtlas would skip its look into Resources.
    loadedAtlasDict_.erase(name);
}

void ResourcesManager::UnloadSpriteAtlasImmediateExist(const std::string& atlasName) {
    UnloadSpriteAtlasImmediateVariant(atlasName);
}

// ---- Bundles in the background ----

// Assets that are wanted at once may meet these at one and the same bundle: they share the table of open
// ones.

bool ResourcesManager::IsRecorded(const std::string& bundleKey) {
    return AreBundlesReady() &&
           !VersionManager::Instance().GetAssetBundleInfo(bundleKey).AssetBundleName.empty();
}

void ResourcesManager::LoadAssetBundleAsync(const std::string& bundleKey,
                                            Callback<std::shared_ptr<const Bundle>> handler) {
    const std::string key = BundleKey::NormalizePath(bundleKey);
    if (IsRecorded(key)) {
        Start(HandOver(key, std::move(handler)));
    } else {
        DebugUtil::LogError("### abInfo Error: ###" + key);
        handler(nullptr);
    }
}

Routine ResourcesManager::HandOver(std::string bundleKey, Callback<std::shared_ptr<const Bundle>> handler) {
    co_await BringIn(bundleKey);
    handler(AssetBundleCache.Peek(bundleKey));
}

// Sees to it that a bundle is open, if there is one; that takes a frame at least.
Routine ResourcesManager::BringIn(std::string bundleKey) {
    if (AssetBundleCache.CheckAssetBundleExists(bundleKey) || !IsRecorded(bundleKey))
        co_await NextFrame();
    else
        co_await OpenSoon(bundleKey);
}

// All who want the same bundle wait for the same routine. While that one starts there is none to wait for
// yet: so bundles that need each other don't wait for each other for ever.
RoutineHandle ResourcesManager::OpenSoon(const std::string& bundleKey) {
    // The entry is made before the routine starts. If A needs B and B needs A, starting A starts
    // B, and B finds A's entry with its handle still empty: B goes on without waiting, while A
    // waits for B.
    const auto [opening, isNew] = opening_.try_emplace(bundleKey);
    if (isNew) opening->second.routine = Start(OpenWithNeeds(bundleKey));
    return opening->second.routine;
}

Routine ResourcesManager::OpenWithNeeds(std::string bundleKey) {
    DebugUtil::Log("{0} is opened", bundleKey);
    std::vector<RoutineHandle> needs;
    const AssetBundleInfo info = VersionManager::Instance().GetAssetBundleInfo(bundleKey);
    for (const std::string& needed : info.DependenciesBundleNames)
        if (!AssetBundleCache.GetAssetBundle(needed) && IsRecorded(needed)) needs.push_back(OpenSoon(needed));
    co_await NextFrame();
    for (const RoutineHandle& needed : needs) co_await needed;
    while (requestRemain_ == 0) co_await NextFrame();
    // The slot is taken after the needs have been waited for. Were it held during that wait,
    // bundles waiting for their needs could use up the slots that those needs require.
    --requestRemain_;
    std::shared_ptr<const Bundle> bundle;
    Opening& opening = opening_[bundleKey];
    do {
        // Cleared before each read, so that a replacement reported during the read is noticed and
        // the file read again; the slot is kept for that.
        opening.isReplaced = false;
        const BundleRequest request(FilePathTools::GetBundleLoadPath(bundleKey));
        while (!request.IsDone()) co_await NextFrame();
        bundle = request.Result();
    } while (opening.isReplaced);
    ++requestRemain_;
    AssetBundleCache.AddAssetBundle(bundleKey, OrRestored(bundle, bundleKey));
    // Removed once the bundle is in the cache, without a wait in between: whoever asks finds
    // either the cached bundle or this entry, and doesn't open it twice.
    opening_.erase(bundleKey);
}
