/*
 * Looks bundles up by key among those in memory, without changing anything.
 */
#include "assets/OnMemoryAssetBundleManager.h"

std::shared_ptr<const Bundle> OnMemoryAssetBundleManager::Peek(const std::string& bundleKey) const {
    const auto found = bundles_.find(bundleKey);
    return found == bundles_.end() ? nullptr : found->second.assetBundle;
}

// Keeps the order of the keys; one that is given twice and isn't in memory is named twice.
std::vector<std::string> OnMemoryAssetBundleManager::GetNoOnMemoryNames(
    const std::vector<std::string>& bundleKeys) const {
    std::vector<std::string> names;
    for (const std::string& key : bundleKeys)
        if (!CheckAssetBundleExists(key)) names.push_back(key);
    return names;
}
