#pragma once

#include <functional>
#include <memory>
#include <string>
#include <system_error>
#include <vector>

#include "framework/Manager.h"

// Brings files into the player's folder: the bundles that came with the game, and, one after another, those
// of the resource server.
class DownloadManager : public Manager<DownloadManager> {
public:
    void SetMaxDownloadsCount(int count);
    void AbortAllDownloadTask();

    // Copies bundles, named without their ending, from folder to folder, some megabytes a frame. Each file is
    // replaced whole. `onError` hears of each one that can't be copied; `onComplete` comes once, when all
    // have ended, even when there is nothing to copy.
    void CopyBundleToDownloadFolder(
        const std::string& sourceFolderName, const std::string& desFolderName,
        const std::vector<std::string>& fileNames, std::function<void()> onComplete,
        std::function<void(const std::string& fileName, std::error_code error)> onError, bool clearDir);
    // How much of the running copies is done, from 0 to 1.
    float CopyProgress() const;

private:
    Routine CopyAll(std::shared_ptr<class BundleCopy> copy, std::function<void()> onComplete);

    std::vector<std::shared_ptr<class BundleCopy>> copies_;
};
