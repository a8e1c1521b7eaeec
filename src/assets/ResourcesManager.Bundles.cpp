#include <algorithm>

#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/BundleKey.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Bundle.h"
#include "engine/objects/Template.h"
#include "util/DebugUtil.h"

// Both ways of opening bundles: at once, for an asset that is wanted now, and in the background. They share
// the table of open bundles, and may meet at one and the same bundle.

namespace {

// How far needs of needs are followed.
constexpr int MAX_DEPENDENCY_DEEP = 6;

// A bundle that could not be opened is installed anew if the game came with it. Where that can't be done, as
// on a full disk, it is read from the installed game.
std::shared_ptr<const Bundle> OrRestored(std::shared_ptr<const Bundle> bundle, const std::string& key) {
    if (bundle) return bundle;
    const bool isRestored = VersionManager::Instance().RestoreBundle(key);
    return Bundle::Open(isRestored ? FilePathTools::GetBundleLoadPath(key)
                                   : FilePathTools::GetBundlePackagedPath(key));
}

}  // namespace

// Before the player's version file has been read, the bundles on the device may be those of an older game.
bool ResourcesManager::AreBundlesReady() {
    if (!VersionManager::HasInstance() || !VersionManager::Instance().IsLocalVersionFileLoaded())
        return false;
    if (!std::exchange(hasSecret_, true))
        Bundle::SetSecret(AssetConfigController::Instance().EnhancedEncryptionSecret);
    return true;
}

bool ResourcesManager::IsRecorded(const std::string& bundleKey) {
    return AreBundlesReady() &&
           !VersionManager::Instance().GetAssetBundleInfo(bundleKey).AssetBundleName.empty();
}

// ---- At once ----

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

// ---- In the background ----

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
    --requestRemain_;
    std::shared_ptr<const Bundle> bundle;
    Opening& opening = opening_[bundleKey];
    do {
        opening.isReplaced = false;
        const BundleRequest request(FilePathTools::GetBundleLoadPath(bundleKey));
        while (!request.IsDone()) co_await NextFrame();
        bundle = request.Result();
    } while (opening.isReplaced);
    ++requestRemain_;
    AssetBundleCache.AddAssetBundle(bundleKey, OrRestored(bundle, bundleKey));
    opening_.erase(bundleKey);
}

// ---- New files ----

// Whoever loads from now on gets what is new; what is on screen stays as it is. A template may hold parts of
// the changed bundle wherever it lies itself, so all of them go.
void ResourcesManager::OnNotify(const DownloadFileEvent& event) {
    if (event.stage != "finish") return;
    AssetBundleCache.Unload(event.name, true);
    if (const auto opening = opening_.find(event.name); opening != opening_.end())
        opening->second.isReplaced = true;
    ForgetAssets();
    for (const auto& [atlas, paths] : loadedAtlasDict_)
        for (const std::string& path : paths)
            if (BundleKey::OfAsset(path) == event.name) outdatedAtlases_.insert(atlas);
}
