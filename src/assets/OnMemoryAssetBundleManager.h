#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

class Bundle;

// The bundles that are open, by their keys. Each counts how often it was asked for since it was opened, less
// how often it was given back; one that was asked for again in between stays a while longer.
class OnMemoryAssetBundleManager {
public:
    // Takes in a bundle that was just opened, with a count of 0. One that is there already stays; none is
    // ignored.
    void AddAssetBundle(const std::string& bundleKey, std::shared_ptr<const Bundle> bundle);
    // The open bundle, or none. Finding it counts one.
    std::shared_ptr<const Bundle> GetAssetBundle(const std::string& bundleKey);
    // Counts one less, and closes the bundle when that leaves nothing, or in any case. What was loaded from
    // it stays.
    void Unload(const std::string& bundleKey, bool force = false);
    void Clear() { bundles_.clear(); }

    // ---- Spare: the game does without these ----

    // Finds the bundle without counting.
    std::shared_ptr<const Bundle> Peek(const std::string& bundleKey) const;
    bool CheckAssetBundleExists(const std::string& bundleKey) const { return Peek(bundleKey) != nullptr; }
    std::vector<std::string> GetNoOnMemoryNames(const std::vector<std::string>& bundleKeys) const;

private:
    struct OnMemoryAssetBundle {
        std::shared_ptr<const Bundle> assetBundle;
        int refCount = 0;
    };

    std::map<std::string, OnMemoryAssetBundle> bundles_;
};
