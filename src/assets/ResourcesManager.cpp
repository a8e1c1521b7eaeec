/*
 * Turns a path into a shared, read-only asset and remembers it for a while. A load asks the cache
 * first; on a miss it sweeps out old entries and reads through the engine, which calls back into
 * FindBundle by way of the function that ReadBundles installs. A Load object spans this round
 * trip, so the bundles opened on the way are gathered in one place. The functions at the end let
 * go of cached assets, bundles and outdated atlases.
 */
#include "assets/ResourcesManager.h"

#include "assets/formats/BundleKey.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/PlainFiles.h"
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
    // The installed function holds a bare pointer to this manager, so it has to be taken out
    // before the manager goes.
    Resources::SetBundles({});
    Resources::SetFolderBefore({});
}

void ResourcesManager::ReadBundles() {
    Resources::SetBundles([this](const std::string& path) { return FindBundle(BundleKey::OfAsset(path)); });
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

// Without a bundle it looks for the asset's own, and for plain files.
template <class T>
std::shared_ptr<const T> ResourcesManager::LoadFrom(std::shared_ptr<const Bundle> bundle,
                                                    const std::string& path, bool addToCache,
                                                    const std::string& assetDeepPath) {
    try {
        Load load(*this);
        if (!assetDeepPath.empty()) bundle = FindBundle(BundleKey::OfAsset(path, assetDeepPath));
        // Entered under the key that the engine will ask for, so FindBundle answers with this
        // bundle instead of looking for one. It stays entered until the outermost Load ends.
        if (bundle) load_->found[BundleKey::OfAsset(path)] = std::move(bundle);
        auto asset = ReadAsset<T>(path);
        // A failed load isn't remembered, so the next call tries again.
        if (asset && addToCache) dicCacheObject_[BundleKey::NormalizePath(path)] = {asset, Clock::GameTime()};
        return asset;
    } catch (...) {
        // Whatever is thrown while reading ends here, after the Load has closed, and the caller
        // gets none.
        LogCaught("the loading of an asset");
        return nullptr;
    }
}

// ---- The cache ----

template <class T>
std::shared_ptr<const T> ResourcesManager::FindInCache(const std::string& path) const {
    const auto found = dicCacheObject_.find(BundleKey::NormalizePath(path));
    if (found == dicCacheObject_.end()) return nullptr;
    // An entry of another type under the same path counts as a miss.
    const auto* asset = std::get_if<std::shared_ptr<const T>>(&found->second.obj);
    return asset ? *asset : nullptr;
}

// The template bodies lie in this file, so each asset type must be listed below for other files to
// link. It also needs its own ReadAsset and a place in the variant of CacheObject.
#define LOADS(T)                                                                               \
    template std::shared_ptr<const T> ResourcesManager::LoadResource(const std::string&, bool, \
                                                                     const std::string&);      \
    template std::shared_ptr<const T> ResourcesManager::LoadFrom(                              \
        std::shared_ptr<const Bundle>, const std::string&, bool, const std::string&);          \
    template std::shared_ptr<const T> ResourcesManager::FindInCache(const std::string&) const;
LOADS(SceneObject)
LOADS(std::string)

void ResourcesManager::TryClearCache() {
    if (alwaysCache_) return;
    // Age counts from loading, as a hit doesn't renew the time. With 120 seconds, an asset loaded
    // at 10 stays at 130, since 10 is not below 10, and goes at the first miss after that.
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

void ResourcesManager::Clear() {
    dicCacheObject_.clear();
    AssetBundleCache.Clear();
}

void ResourcesManager::UnLoadAllCache() {
    Templates::ClearCache();
    // The set is emptied before the loop, so the next load of such an atlas doesn't unload it a
    // second time.
    for (const std::string& atlas : std::exchange(outdatedAtlases_, {}))
        UnloadSpriteAtlasImmediateVariant(atlas);
}
