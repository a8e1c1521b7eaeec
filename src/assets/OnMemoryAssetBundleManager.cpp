/*
 * Maps keys to open bundles with a count that finding raises and Unload lowers.
 */
#include "assets/OnMemoryAssetBundleManager.h"

void OnMemoryAssetBundleManager::AddAssetBundle(const std::string& bundleKey,
                                                std::shared_ptr<const Bundle> bundle) {
    if (bundle) bundles_.try_emplace(bundleKey, std::move(bundle));
}

std::shared_ptr<const Bundle> OnMemoryAssetBundleManager::GetAssetBundle(const std::string& bundleKey) {
    const auto found = bundles_.find(bundleKey);
    if (found == bundles_.end()) return nullptr;
    ++found->second.refCount;
    return found->second.assetBundle;
}

void OnMemoryAssetBundleManager::Unload(const std::string& bundleKey, bool force) {
    const auto found = bundles_.find(bundleKey);
    // After two finds, the first Unload leaves 1 and the second closes the bundle. One never asked
    // for drops to -1 and closes at once.
    if (found != bundles_.end() && (--found->second.refCount < 1 || force)) bundles_.erase(found);
}
