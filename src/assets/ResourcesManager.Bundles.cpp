#include <algorithm>

#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/BundleKey.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Bundle.h"
#include "util/DebugUtil.h"

namespace {

// How far needs of needs are followed.
constexpr int MAX_DEPENDENCY_DEEP = 6;

}  // namespace

// Before the player's version file has been read, the bundles on the device may be those of an older game.
bool ResourcesManager::AreBundlesReady() {
    if (!VersionManager::HasInstance() || !VersionManager::Instance().IsLocalVersionFileLoaded())
        return false;
    if (!std::exchange(hasSecret_, true))
        Bundle::SetSecret(AssetConfigController::Instance().EnhancedEncryptionSecret);
    return true;
}

// A bundle that could not be opened is installed anew if the game came with it. Where that can't be done, as
// on a full disk, it is read from the installed game.
std::shared_ptr<const Bundle> ResourcesManager::OrRestored(std::shared_ptr<const Bundle> bundle,
                                                           const std::string& key) {
    if (bundle) return bundle;
    const bool isRestored = VersionManager::Instance().RestoreBundle(key);
    return Bundle::Open(isRestored ? FilePathTools::GetBundleLoadPath(key)
                                   : FilePathTools::GetBundlePackagedPath(key));
}

ResourcesManager::Load::Load(ResourcesManager& manager) : manager_(manager), isPart_(manager.load_) {
    if (!isPart_) manager_.load_ = this;
}

ResourcesManager::Load::~Load() {
    if (isPart_) return;
    manager_.load_ = nullptr;
    if (!opened.empty() && !manager_.alwaysCache_)
        manager_.Start(manager_.UnloadAssetbundle(std::move(opened)));
}

// The bundle with this key, or none: most folders of built-in files have none.
std::shared_ptr<const Bundle> ResourcesManager::FindBundle(const std::string& bundleKey) {
    if (!AreBundlesReady()) return nullptr;
    Load load(*this);
    const auto known = load_->found.find(bundleKey);
    return known == load_->found.end() ? LoadBundle(bundleKey, 0) : known->second;
}

std::shared_ptr<const Bundle> ResourcesManager::LoadBundle(const std::string& bundleKey,
                                                           int stackSizeForCheck) {
    if (stackSizeForCheck > MAX_DEPENDENCY_DEEP) {
        DebugUtil::LogWarning(
            "{0}.LoadBundle, path = {1}, dependency stack reach max count({2}, "
            "check if its a bad bundle strategy or a dead code cycle!)",
            "ResourcesManager", bundleKey, MAX_DEPENDENCY_DEEP);
        return nullptr;
    }
    const AssetBundleInfo info = VersionManager::Instance().GetAssetBundleInfo(bundleKey);
    auto bundle = AssetBundleCache.GetAssetBundle(bundleKey);
    if (!bundle) {
        if (info.AssetBundleName.empty() && !FilePathTools::IsFileExists(bundleKey)) return nullptr;
        bundle = OrRestored(Bundle::Open(FilePathTools::GetBundleLoadPath(bundleKey)), bundleKey);
        if (!bundle) return nullptr;
        load_->opened.push_back(bundleKey);
        AssetBundleCache.AddAssetBundle(bundleKey, bundle);
    }
    load_->found[bundleKey] = bundle;
    for (const std::string& needed : info.DependenciesBundleNames)
        if (std::ranges::find(load_->opened, needed) == load_->opened.end())
            LoadBundle(needed, stackSizeForCheck + 1);
    return bundle;
}

Routine ResourcesManager::UnloadAssetbundle(std::vector<std::string> bundleKeys) {
    co_await Seconds(float(bundleCacheDuration_));
    for (const std::string& key : bundleKeys) AssetBundleCache.Unload(key);
}

// ---- New files ----

// Whoever loads from now on gets what is new; what is on screen stays as it is. A template may hold parts of
// the changed bundle wherever it lies itself, so all of them go.
void ResourcesManager::OnNotify(const DownloadFileEvent& event) {
    if (event.stage != DownloadFileEvent::Finished) return;
    AssetBundleCache.Unload(event.name, true);
    if (const auto opening = opening_.find(event.name); opening != opening_.end())
        opening->second.isReplaced = true;
    ForgetAssets();
    for (const auto& [atlas, paths] : loadedAtlasDict_)
        for (const std::string& path : paths)
            if (BundleKey::OfAsset(path) == event.name) outdatedAtlases_.insert(atlas);
}
