/*
 * Asks for each file, counts the answers and hands the names that came to VersionManager in one
 * go. Start queues, OnFile counts, and Finish ends the task a single time, so answers that come
 * after an early failure no longer reach the owner.
 */
#include "assets/DownloadTask.h"

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/VersionManager.h"

static VersionInfo Offered() {
    const VersionInfo* remote = VersionManager::Instance().GetRemoteVersion();
    return remote ? *remote : VersionInfo();
}

DownloadTask::DownloadTask(OrderedMap<std::string> files, Callback<bool> finished, int roomResId)
    : files_(std::move(files)), offered_(Offered()), roomResId_(roomResId), finished_(std::move(finished)) {}

void DownloadTask::Start() {
    for (const auto& [name, md5] : files_)
        infos_.push_back(
            DownloadManager::Instance().DownloadForUpdate(name, md5, Bound(this, &DownloadTask::OnFile)));
    if (files_.empty()) Finish(true);
}

void DownloadTask::OnFile(const DownloadInfo& file) {
    ++ended_;
    const bool isHere = file.result == DownloadResult::Success;
    if (isHere) downloaded_.push_back(file.fileName);
    // With three files, a failure of the second ends the task at once; with WaitsForAll the third
    // answer ends it, and 2 of 3 counts as failure.
    if (ended_ == FileCount() || (!isHere && !WaitsForAll)) Finish(DownloadedCount() == FileCount());
}

// Whoever hears of the end may destroy the task.
void DownloadTask::Finish(bool success) {
    if (std::exchange(hasFinished_, true)) return;
    if ((success || WaitsForAll) && !downloaded_.empty())
        success &= VersionManager::Instance().TakeUpdate(offered_, downloaded_);
    // The local copy keeps the callback alive while it runs.
    const Callback<bool> finished = finished_;
    finished(success);
}

float DownloadTask::Progress() const {
    if (infos_.empty()) return hasFinished_ ? 1 : 0;
    float arrived = 0;
    for (const auto& info : infos_) arrived += info->Progress();
    return arrived / float(infos_.size());
}
