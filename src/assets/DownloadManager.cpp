/*
 * Queues downloads, runs a limited number side by side, and copies bundles between folders a
 * little each frame. Enqueue puts a record into pendingDownloads_, and Frame moves it to
 * downloadingTasks_, where the size is asked for before a BreakPointDownloader fetches the bytes.
 * The downloader comes back with FinishDownloadTask or RetryDownload, and a retry takes the whole
 * way again from the queue's end. Running tasks are keyed by file name, so one version of a file
 * is under way at a time. Aborted records wait in aborted_ for the next Frame, which tells their
 * callers.
 */
#include "assets/DownloadManager.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <utility>

#include "assets/BreakPointDownloader.h"
#include "assets/BundleCopy.h"
#include "assets/DownloadInfo.h"
#include "assets/FilePathTools.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "engine/data/NumberIn.h"
#include "engine/system/Http.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

REGISTER_COMPONENT(DownloadManager);

// A number of bytes and not of milliseconds, so that the same frame always shows the same picture.
constexpr std::size_t bytesPerFrame = 4 << 20;

using QuorraKit::Network::API::Protocol::BiEventCommon;

void Report(BIManager::GameEventType type, const DownloadInfo& info, int size = 0) {
    BIManager::Instance().SendCommonGameEvent(
        type, {info.fileName, std::to_string(size), std::to_string(info.retry)});
}

// Makes sure that the part on disk can be written, and sees how much of the file is there already.
bool OpenPart(DownloadInfo& info) {
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(info.tempPath).parent_path(), error);
    // Opening to append creates a missing part and leaves an existing one whole. If the folder
    // couldn't be made, this fails too, so that error needs no test of its own.
    if (!std::ofstream(info.tempPath, std::ios::binary | std::ios::app)) return false;
    info.downloadedSize = int(std::filesystem::file_size(info.tempPath, error));
    return !error;
}

bool ReadSize(const Http::Answer& answer, int& size) {
    const auto found = answer.headers.find("content-length");
    if (found == answer.headers.end()) return false;
    // Text that is no number becomes -1 and is refused. 0 is accepted: an empty file goes straight
    // to its MD5 check.
    size = NumberIn<int>(found->second.front()).value_or(-1);
    return size >= 0;
}

void TellAll(DownloadInfo& info) {
    info.isFinished = true;
    // The list is emptied before the first call, so a callback can't change what is being walked
    // through.
    for (const auto& tell : std::exchange(info.onComplete, {})) {
        // One callback that throws doesn't cost the others their answer.
        try {
            tell(info);
        } catch (...) {
            LogCaught("DownloadInfo::onComplete");
        }
    }
}

}  // namespace

// ---- Files of the resource server ----

std::shared_ptr<DownloadInfo> DownloadManager::DownloadInSeconds(const std::string& filename,
                                                                 const std::string& md5,
                                                                 Callback<const DownloadInfo&> onComplete) {
    // Enqueue compares names letter by letter, so two spellings of one path would otherwise become
    // two downloads.
    const std::string name = FilePathTools::NormalizePath(filename);
    return Enqueue(name, md5, VersionManager::Instance().GetRemoteAssetBundleUrl(name), false,
                   std::move(onComplete));
}

std::shared_ptr<DownloadInfo> DownloadManager::DownloadForUpdate(const std::string& filename,
                                                                 const std::string& md5,
                                                                 Callback<const DownloadInfo&> onComplete) {
    return Enqueue(filename, md5, VersionManager::Instance().GetRemoteAssetBundleUrl(filename), true,
                   std::move(onComplete));
}

std::shared_ptr<DownloadInfo> DownloadManager::Enqueue(const std::string& fileName, const std::string& md5,
                                                       const std::string& url, bool isForUpdate,
                                                       Callback<const DownloadInfo&> onComplete) {
    auto info = std::make_shared<DownloadInfo>();
    info->fileName = fileName;
    info->fileMd5 = md5;
    // A line break left behind the MD5 would make each comparison with the file's own fail. The
    // letter is unsigned because isspace is undefined for negative values.
    std::erase_if(info->fileMd5, [](unsigned char letter) { return std::isspace(letter); });

    // The purpose counts as well, because an update is saved to another place than a file for
    // immediate use.
    const auto isSame = [&](const std::shared_ptr<DownloadInfo>& other) {
        return other->fileName == fileName && other->fileMd5 == info->fileMd5 &&
               other->isForUpdate == isForUpdate;
    };
    const auto running = downloadingTasks_.find(info->fileName);
    const auto waiting = std::ranges::find_if(pendingDownloads_, isSame);
    if (running != downloadingTasks_.end() && isSame(running->second.info)) {
        // The caller joins a download under way: he shares its record, and his callback is added
        // below.
        info = running->second.info;
    } else if (waiting != pendingDownloads_.end()) {
        info = *waiting;
    } else {
        info->url = url;
        info->isForUpdate = isForUpdate;
        info->savePath = isForUpdate ? FilePathTools::GetBundleWaitPath(fileName, info->fileMd5)
                                     : FilePathTools::GetBundleLoadPath(fileName);
        // The part lies beside its final place, so that the finished file needs only a rename.
        info->tempPath = info->savePath + ".temp";
        // Nothing starts before the next Frame, so no callback runs before the caller has the
        // record in hand.
        pendingDownloads_.push_back(info);
    }
    info->onComplete.push_back(std::move(onComplete));
    return info;
}

void DownloadManager::SetMaxDownloadsCount(int count) {
    maxDownloads_ = count;
    DebugUtil::Log("Set Max Downloads Count:{0}", count);
}

void DownloadManager::Frame() {
    // Answers to aborted downloads are given here, outside the loops of AbortWhere, so callbacks
    // may change the queues. What they abort in turn is answered a frame later.
    for (const auto& info : std::exchange(aborted_, {})) TellAll(*info);
    // Lowering the limit stops nothing that runs: with 5 running and a limit of 3, free is -2 and
    // no download starts until enough have ended.
    for (int free = maxDownloads_ - int(downloadingTasks_.size()); free > 0 && StartNext(); --free) {
    }
}

// Another version of a file that is on its way has to wait: both would write the same part.
bool DownloadManager::StartNext() {
    // Passes over blocked files without losing their place: if an older version of A is running
    // and the queue holds A and B, B starts.
    const auto next = std::ranges::find_if(pendingDownloads_, [&](const std::shared_ptr<DownloadInfo>& info) {
        return !downloadingTasks_.contains(info->fileName);
    });
    if (next == pendingDownloads_.end()) return false;
    // A pointer of its own, because the erase ends the iterator and StartTask may call back into
    // code that changes the queue.
    const auto info = *next;
    pendingDownloads_.erase(next);
    StartTask(info);
    return true;
}

void DownloadManager::StartTask(const std::shared_ptr<DownloadInfo>& info) {
    // An earlier run has fetched this update already, so the server isn't asked.
    if (info->isForUpdate && AssetUtils::HasMd5(info->savePath, info->fileMd5)) {
        info->result = DownloadResult::Success;
        return FinishDownloadTask(info);
    }
    const bool hasAddress = info->url.find("://") != std::string::npos;
    // These faults would be the same next time, so the record is finished at once without using up
    // its attempts.
    if (!hasAddress || info->savePath.empty() || !OpenPart(*info)) {
        info->result = DownloadResult::Failed;
        return FinishDownloadTask(info);
    }
    DebugUtil::Log("Start Download:{0}", info->fileName);
    // The task must be in the map before the question goes out, as the answer is dropped unless it
    // finds its record there.
    AskForSize(downloadingTasks_[info->fileName] = {info});
}

void DownloadManager::AskForSize(DownloadingTask& task) {
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_HEAD_FILE_START, *task.info);
    const auto answered = [this, info = task.info](const Http::Answer& answer) {
        const auto found = downloadingTasks_.find(info->fileName);
        // The name alone isn't enough: after an abort, a new record for the same file may have
        // taken the place, and this answer isn't meant for it.
        if (found != downloadingTasks_.end() && found->second.info == info) OnSize(info, answer);
    };
    task.headRequest = Http::Send({.url = task.info->url, .onlyHeaders = true, .timeout = task.info->timeout},
                                  Bound(this, answered));
}

void DownloadManager::OnSize(const std::shared_ptr<DownloadInfo>& info, const Http::Answer& answer) {
    const bool isAnswered = answer.state == Http::State::Finished;
    const bool isGood = isAnswered && (answer.status == 200 || answer.status == 206);
    // A good status without a readable size is a failure too, because the downloader can't tell
    // without it when the file is complete.
    if (!isGood || !ReadSize(answer, info->downloadSize)) {
        // Lateness changes only the event that is reported; those who wait see ServerUnreachable
        // for any request that got no answer.
        const bool isLate =
            answer.state == Http::State::TimedOut || answer.state == Http::State::ConnectionTimedOut;
        Report(isLate ? BiEventCommon::COMMON_GAME_EVENT_TYPE_HEAD_FILE_TIMEOUT
                      : BiEventCommon::COMMON_GAME_EVENT_TYPE_HEAD_FILE_FAILURE,
               *info);
        DebugUtil::Log("statecode = {0}.Response is not ok! for: {1}", answer.status, info->url);
        info->result = isAnswered ? DownloadResult::Failed : DownloadResult::ServerUnreachable;
        return RetryDownload(info);
    }
    DebugUtil::Log("Will download {0} bytes for  '{1}'", info->downloadSize, info->fileName);
    Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_HEAD_FILE_SUCCESS, *info, info->downloadSize);
    const auto downloader = std::make_shared<BreakPointDownloader>(info);
    // The map has to own the downloader, whose request knows it just weakly. The local pointer
    // carries it through StartDownload, which may fail at once and have this entry erased.
    downloadingTasks_[info->fileName].downloader = downloader;
    downloader->StartDownload();
}

void DownloadManager::RetryDownload(const std::shared_ptr<DownloadInfo>& info) {
    // Whoever heard of the failure may have aborted the download.
    if (info->result == DownloadResult::ForceAbort) return;
    // A record starts with 3, so a file is tried four times: with 3, 2, 1 and 0 left. Failing to
    // learn the size and failing to fetch the bytes draw on the same count.
    if (info->retry < 1) return FinishDownloadTask(info);
    --info->retry;
    // The slot becomes free and the file goes behind all that wait, so one bad file doesn't hold
    // up the others.
    downloadingTasks_.erase(info->fileName);
    pendingDownloads_.push_back(info);
}

void DownloadManager::FinishDownloadTask(const std::shared_ptr<DownloadInfo>& info) {
    if (info->result == DownloadResult::ForceAbort) return;
    const auto found = downloadingTasks_.find(info->fileName);
    // A record that StartTask finished early was never in the map, and a different one under the
    // same name must stay.
    if (found != downloadingTasks_.end() && found->second.info == info) downloadingTasks_.erase(found);
    // Told after the erase, so a callback that asks for the file again gets a new record and not
    // this finished one.
    TellAll(*info);
}

void DownloadManager::AbortAllDownloadTask() {
    AbortWhere([](const DownloadInfo&) { return true; });
}

OrderedMap<std::string> DownloadManager::FiterUpdateFiles(const OrderedMap<std::string>& files) {
    OrderedMap<std::string> missing;
    for (const auto& [name, md5] : files) {
        const std::string own = Md5Of(name);
        // A file that can't be found is missing even if the list holds no MD5 for it.
        if (own.empty() || own != md5) missing[name] = md5;
    }
    return missing;
}

std::string DownloadManager::Md5Of(const std::string& fileName) {
    const std::filesystem::path file = FilePathTools::GetBundleLoadPath(fileName);
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    if (error) return {};
    const auto changed = std::filesystem::last_write_time(file, error);
    KnownFile& known = knownFiles_[fileName];
    // Hashing is repeated only when size or time of change differs from what was noted, so asking
    // again about hundreds of unchanged files reads none of them.
    if (known.md5.empty() || known.size != size || known.changed != changed)
        known = {size, changed, AssetUtils::BuildFileMd5(file)};
    return known.md5;
}

void DownloadManager::AbortWhere(const std::function<bool(const DownloadInfo&)>& isMeant) {
    const auto abort = [&](const std::shared_ptr<DownloadInfo>& info) {
        if (!isMeant(*info)) return false;
        DebugUtil::Log("Cancelled Task :{0}", info->fileName);
        // Marked before anything is torn down: RetryDownload and FinishDownloadTask return at this
        // result, so the callers are told once, by Frame.
        info->result = DownloadResult::ForceAbort;
        aborted_.push_back(info);
        return true;
    };
    // Erasing the entry lets go of the downloader too, whose destructor ends the request for the
    // bytes; the question for the size has to be ended by hand.
    std::erase_if(downloadingTasks_, [&](const auto& running) {
        const DownloadingTask& task = running.second;
        if (!abort(task.info)) return false;
        Report(BiEventCommon::COMMON_GAME_EVENT_TYPE_HEAD_FILE_ABORT, *task.info);
        Http::Abort(task.headRequest);
        return true;
    });
    std::erase_if(pendingDownloads_, abort);
}

// ---- Bundles that came with the game ----

void DownloadManager::CopyBundleToDownloadFolder(
    const std::string& sourceFolderName, const std::string& desFolderName,
    const std::vector<std::string>& fileNames, std::function<void()> onComplete,
    std::function<void(const std::string& fileName, std::error_code error)> onError, bool clearDir) {
    DebugUtil::Log("desFolderName--------->{0}", desFolderName);
    if (clearDir) AssetUtils::Empty(desFolderName);
    // A full disk is one line, not one for each file that it has no room for.
    const auto report = [=, isFull = false](const std::string& fileName, std::error_code error) mutable {
        // The first full disk turns isFull from false to true and is logged, later ones find it
        // true and are not. Other errors never touch it. The caller's onError still hears of each
        // file.
        if (!Utils::IsDiskFull(error) || !std::exchange(isFull, true))
            DebugUtil::LogError("{0}/{1}.ab copy error:{2}", sourceFolderName, fileName, error.message());
        onError(fileName, error);
    };
    const auto copy = std::make_shared<BundleCopy>(sourceFolderName, desFolderName, fileNames, report);
    // Listed here for CopyProgress until CopyAll has finished it.
    copies_.push_back(copy);
    Start(CopyAll(copy, std::move(onComplete)));
}

Routine DownloadManager::CopyAll(std::shared_ptr<BundleCopy> copy, std::function<void()> onComplete) {
    // Waits a frame before the first bytes, so onComplete can't run before the caller has
    // returned, even for an empty list.
    do co_await NextFrame();
    while (copy->Advance(bytesPerFrame));
    // Removed before the callback, so that a copy started there isn't mixed with this finished one
    // in the progress.
    std::erase(copies_, copy);
    onComplete();
}

float DownloadManager::CopyProgress() const {
    double size = 0, done = 0;
    for (const auto& copy : copies_) {
        size += double(copy->Size());
        done += double(copy->Done());
    }
    // Weighed by bytes and not by copies: 30 of 100 and 10 of 300 make 40 of 400, which is 0.1.
    // With no copy running, or nothing in them, it is 1 and nothing is divided by zero.
    return size > 0 ? float(done / size) : 1;
}
