#include "assets/DownloadTask.h"

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/VersionManager.h"

DownloadTask::DownloadTask(OrderedMap<std::string> files, Callback<bool> finished, int roomResId)
    : files_(std::move(files)), roomResId_(roomResId), finished_(std::move(finished)) {}

void DownloadTask::Start() {
    for (const auto& [name, md5] : files_)
        infos_.push_back(
            DownloadManager::Instance().DownloadInSeconds(name, md5, Bound(this, &DownloadTask::OnFile)));
    if (files_.empty()) Finish(true);
}

void DownloadTask::OnFile(const DownloadInfo& file) {
    ++ended_;
    const bool isHere = file.result == DownloadResult::Success;
    if (isHere) downloaded_.push_back(file.fileName);
    if (ended_ == FileCount() || (!isHere && !WaitsForAll)) Finish(DownloadedCount() == FileCount());
}

// The record is written once for all files: if the game ends before, the next look at them puts it right. The
// server may have a newer version of some by now, which still has to be fetched, so those aren't recorded.
void DownloadTask::Record() const {
    auto& manager = VersionManager::Instance();
    std::vector<std::string> newest;
    for (const std::string& name : downloaded_) {
        const AssetBundleInfo* info =
            manager.GetRemoteVersion() ? manager.GetRemoteVersion()->FindBundle(name) : nullptr;
        if (info && info->Md5 == files_.at(name)) newest.push_back(name);
    }
    if (!newest.empty()) manager.RefreshRemoteToLocal(newest);
}

// Whoever hears of the end may destroy the task.
void DownloadTask::Finish(bool success) {
    if (std::exchange(hasFinished_, true)) return;
    Record();
    const Callback<bool> finished = finished_;
    finished(success);
}

float DownloadTask::Progress() const {
    if (infos_.empty()) return hasFinished_ ? 1 : 0;
    float arrived = 0;
    for (const auto& info : infos_) arrived += info->Progress();
    return arrived / float(infos_.size());
}
