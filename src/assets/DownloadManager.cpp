#include "assets/DownloadManager.h"

#include "assets/BundleCopy.h"
#include "assets/formats/AssetUtils.h"
#include "engine/system/Pending.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(DownloadManager);

// A number of bytes and not of milliseconds, so that the same frame always shows the same picture.
constexpr std::size_t bytesPerFrame = 4 << 20;

}  // namespace

void DownloadManager::SetMaxDownloadsCount(int count) { Pending("DownloadManager::SetMaxDownloadsCount"); }

void DownloadManager::AbortAllDownloadTask() { Pending("DownloadManager::AbortAllDownloadTask"); }

void DownloadManager::CopyBundleToDownloadFolder(
    const std::string& sourceFolderName, const std::string& desFolderName,
    const std::vector<std::string>& fileNames, std::function<void()> onComplete,
    std::function<void(const std::string& fileName, std::error_code error)> onError, bool clearDir) {
    DebugUtil::Log("desFolderName--------->{0}", desFolderName);
    if (clearDir) AssetUtils::Empty(desFolderName);
    const auto report = [=](const std::string& fileName, std::error_code error) {
        DebugUtil::LogError("{0}/{1}.ab copy error:{2}", sourceFolderName, fileName, error.message());
        onError(fileName, error);
    };
    const auto copy = std::make_shared<BundleCopy>(sourceFolderName, desFolderName, fileNames, report);
    copies_.push_back(copy);
    Start(CopyAll(copy, std::move(onComplete)));
}

Routine DownloadManager::CopyAll(std::shared_ptr<BundleCopy> copy, std::function<void()> onComplete) {
    do co_await NextFrame();
    while (copy->Advance(bytesPerFrame));
    std::erase(copies_, copy);
    onComplete();
}

float DownloadManager::CopyProgress() const {
    double size = 0, done = 0;
    for (const auto& copy : copies_) {
        size += double(copy->Size());
        done += double(copy->Done());
    }
    return size > 0 ? float(done / size) : 1;
}
