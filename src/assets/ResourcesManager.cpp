#include "assets/ResourcesManager.h"

#include <filesystem>

#include "assets/FilePathTools.h"
#include "assets/formats/BundleKey.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/PlainFiles.h"
#include "engine/data/Resources.h"
#include "engine/objects/Template.h"
#include "engine/time/Clock.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(ResourcesManager);

// How each kind of asset is made. All of them read their files through the engine, which asks for the bundle.
template <class T>
std::shared_ptr<const T> ReadAsset(const std::string& path);

template <>
std::shared_ptr<const SceneObject> ReadAsset(const std::string& path) {
    return Templates::Find(path);
}

template <>
std::shared_ptr<const std::string> ReadAsset(const std::string& path) {
    if (auto text = Resources::Read(path, ResourceKind::Table))
        return std::make_shared<std::string>(std::move(*text));
    DebugUtil::LogError("Asset not found at path:" + path);
    return nullptr;
}

}  // namespace

void ResourcesManager::Created() {
    EventManager::Instance().Subscribe<DownloadFileEvent>(Bound(this, &ResourcesManager::OnNotify));
    ReadBundles();
}

void ResourcesManager::Destroyed() {
    Resources::SetBundles({});
    Resources::SetFolderBefore({});
}

void ResourcesManager::ReadBundles() {
    Resources::SetBundles([this](const std::string& path) { return FindBundle(BundleKey::OfAsset(path)); });
}

// ---- Plain files ----

void ResourcesManager::SetUseAssetBundle(bool isUsed) {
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

// ---- Loading ----

SceneObject* ResourcesManager::LoadTemplate(const std::string& path, SceneObject* parent) {
    const auto tree = LoadResource<SceneObject>(path);
    return tree ? &tree->Clone(parent) : nullptr;
}

template <class T>
std::shared_ptr<const T> ResourcesManager::LoadResource(const std::string& path, bool addToCache,
                                                        const std::string& assetDeepPath) {
    if (auto cached = FindInCache<T>(path)) return cached;
    TryClearCache();
    return LoadFrom<T>(nullptr, path, addToCache, assetDeepPath);
}

template <class T>
void ResourcesManager::LoadResourceAsync(const std::string& path,
                                         Callback<std::shared_ptr<const T>> OnFinished, bool isAddCache) {
    if (auto cached = FindInCache<T>(path)) return OnFinished(std::move(cached));
    TryClearCache();
    Start(LoadSoon<T>(path, std::move(OnFinished), isAddCache));
}

template <class T>
Routine ResourcesManager::LoadSoon(std::string path, Callback<std::shared_ptr<const T>> OnFinished,
                                   bool isAddCache) {
    const std::string key = BundleKey::OfAsset(path);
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
    const std::string folder = "held bundle " + std::to_string(++heldBundles_);
    co_await NextFrame();
    callback(bundle ? LoadFrom<T>(std::move(bundle), folder + "/" + assetName, false) : nullptr);
}

// Without a bundle it looks for the asset's own, and for plain files.
template <class T>
std::shared_ptr<const T> ResourcesManager::LoadFrom(std::shared_ptr<const Bundle> bundle,
                                                    const std::string& path, bool addToCache,
                                                    const std::string& assetDeepPath) {
    try {
        Load load(*this);
        if (!assetDeepPath.empty()) bundle = FindBundle(BundleKey::OfAsset(path, assetDeepPath));
        if (bundle) load_->found[BundleKey::OfAsset(path)] = std::move(bundle);
        auto asset = ReadAsset<T>(path);
        if (asset && addToCache) dicCacheObject_[BundleKey::NormalizePath(path)] = {asset, Clock::GameTime()};
        return asset;
    } catch (...) {
        LogCaught("the loading of an asset");
        return nullptr;
    }
}

#define LOADS(T)                                                                                           \
    template std::shared_ptr<const T> ResourcesManager::LoadResource(const std::string&, bool,             \
                                                                     const std::string&);                  \
    template void ResourcesManager::LoadResourceAsync(const std::string&,                                  \
                                                      Callback<std::shared_ptr<const T>>, bool);           \
    template void ResourcesManager::LoadFromAssetBundle(std::shared_ptr<const Bundle>, const std::string&, \
                                                        Callback<std::shared_ptr<const T>>);
LOADS(SceneObject)
LOADS(std::string)

// ---- The cache ----

template <class T>
std::shared_ptr<const T> ResourcesManager::FindInCache(const std::string& path) const {
    const auto found = dicCacheObject_.find(BundleKey::NormalizePath(path));
    if (found == dicCacheObject_.end()) return nullptr;
    const auto* asset = std::get_if<std::shared_ptr<const T>>(&found->second.obj);
    return asset ? *asset : nullptr;
}

void ResourcesManager::TryClearCache() {
    if (alwaysCache_) return;
    const double oldest = Clock::GameTime() - objectCacheDuration_;
    std::erase_if(dicCacheObject_, [oldest](const auto& entry) { return entry.second.time < oldest; });
}

void ResourcesManager::RemoveCacheByPath(const std::string& path) {
    dicCacheObject_.erase(BundleKey::NormalizePath(path));
}

// Whoever loads from now on gets what lies there by then; what is on screen stays as it is.
void ResourcesManager::ForgetAssets() {
    dicCacheObject_.clear();
    Templates::ClearCache();
}

void ResourcesManager::ForgetRes(const std::string& path) {
    RemoveCacheByPath(path);
    AssetBundleCache.Unload(BundleKey::OfAsset(path), true);
}

void ResourcesManager::ReleaseRes(const std::string& path) {
    if (dicCacheObject_.erase(BundleKey::NormalizePath(path)) > 0)
        AssetBundleCache.Unload(BundleKey::OfAsset(path));
}

void ResourcesManager::Clear() {
    dicCacheObject_.clear();
    AssetBundleCache.Clear();
}

void ResourcesManager::UnLoadAllCache() {
    Templates::ClearCache();
    for (const std::string& atlas : std::exchange(outdatedAtlases_, {}))
        UnloadSpriteAtlasImmediateVariant(atlas);
}
