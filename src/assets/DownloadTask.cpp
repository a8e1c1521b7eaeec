#include "assets/DownloadTask.h"

#include <algorithm>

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
    if (file.result == DownloadResult::Success) {
        ++downloaded_;
        VersionManager::Instance().RefreshRemoteToLocal({file.fileName});
    } else if (!WaitsForAll) {
        return Finish(false);
    }
    if (ended_ == FileCount()) Finish(downloaded_ == FileCount());
}

// Whoever hears of it may destroy the task.
void DownloadTask::Finish(bool success) {
    if (std::exchange(hasFinished_, true)) return;
    const Callback<bool> finished = finished_;
    finished(success);
}

float DownloadTask::Progress() const {
    if (infos_.empty()) return hasFinished_ ? 1 : 0;
    float arrived = 0;
    for (const auto& info : infos_) {
        const bool isHere = info->result == DownloadResult::Success;
        const bool isUnderWay = info->downloadSize > 0 && !info->isFinished;
        if (isHere)
            arrived += 1;
        else if (isUnderWay)
            arrived += std::min(float(info->downloadedSize) / float(info->downloadSize), 1.0f);
    }
    return arrived / float(infos_.size());
}
