/*
 * Fetches the missing rest of one file over HTTP, checks the whole and moves it into place.
 * StartDownload sends the request, Receive appends what arrives, End judges how the request ended,
 * and Check hands the hashing to a task that returns through OnChecked. From there the manager is
 * told of success by FinishDownloadTask, and of any failure by RetryDownload through Fail. The
 * shared record's downloadedSize has to agree with the part file, because the next request starts
 * at it. Callbacks hold weak pointers, so they do nothing once the downloader is gone.
 */
#include "assets/BreakPointDownloader.h"

#include <fmt/format.h>

#include <cerrno>
#include <filesystem>

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/FilePathTools.h"
#include "assets/formats/AssetUtils.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "core/timers/AsyncTaskManager.h"
#include "engine/data/FileWriter.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

using QuorraKit::Network::API::Protocol::BiEventCommon;

void TellStage(const DownloadInfo& info, const char* stage) {
    EventManager::Instance()
        .Trigger<DownloadFileEvent>()
        .Data(info.fileName, stage, "", info.downloadedSize)
        .Trigger();
}

// Count and file go together, so the next attempt starts from 0. A removal that fails is let pass:
// the manager measures the part again before each attempt.
void DeletePart(DownloadInfo& info) {
    std::error_code ignored;
    std::filesystem::remove(info.tempPath, ignored);
    info.downloadedSize = 0;
}

}  // namespace

BreakPointDownloader::~BreakPointDownloader() { Http::Abort(request_); }

void BreakPointDownloader::StartDownload() {
    // The last run may have died between the last byte and the check.
    if (info_->downloadedSize >= info_->downloadSize) return Check();
    // Room is needed for the rest alone: with 4 MB of 10 MB on disk, 6 MB. The difference is above
    // 0 here, because a complete part has returned already.
    if (!FilePathTools::HasRoomFor(std::uintmax_t(info_->downloadSize - info_->downloadedSize)))
        return FailToWrite(std::make_error_code(std::errc::no_space_on_device));
    BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_DOWNLOAD_FILE_START,
                                              {info_->fileName, std::to_string(info_->downloadedSize)});
    // A strong pointer would keep the downloader alive as long as its request, and then dropping
    // it would no longer end the attempt. This needs an owner that is a shared_ptr, as the
    // manager's is.
    const auto weak = weak_from_this();
    Http::Request request{.url = info_->url, .connectTimeout = 5, .timeout = info_->timeout};
    // Bytes count from 0, so with 300 on disk the first one missing is number 300.
    request.headers = {fmt::format("Range: bytes={}-{}", info_->downloadedSize, info_->downloadSize)};
    request.receive = [weak](int status, std::string_view bytes) {
        const auto self = weak.lock();
        return self && self->Receive(status, bytes);
    };
    request_ = Http::Send(std::move(request), [weak](const Http::Answer& answer) {
        if (const auto self = weak.lock()) self->End(answer);
    });
}

bool BreakPointDownloader::Receive(int status, std::string_view bytes) {
    // Cleared so that a number found after the write comes from this call; if none is set, EIO
    // stands in.
    errno = 0;
    // Opened with the first bytes and not earlier, because the status decides how: 200 empties the
    // part and counts from 0, another status goes on at its end.
    if (!file_.is_open()) {
        // A server that knows no ranges sends the whole file again.
        const bool isWhole = status == 200;
        if (isWhole) info_->downloadedSize = 0;
        file_.open(info_->tempPath, std::ios::binary | (isWhole ? std::ios::trunc : std::ios::app));
    }
    // What comes behind the file's end is none of it, and may never end.
    const std::string_view missing =
        bytes.substr(0, std::size_t(info_->downloadSize - info_->downloadedSize));
    // Flushed at once, so that a full disk is noticed here and downloadedSize counts no bytes that
    // still sit in the stream.
    file_.write(missing.data(), std::streamsize(missing.size())).flush();
    if (!file_) {
        writeError_ = std::error_code(errno ? errno : EIO, std::generic_category());
        return false;
    }
    info_->downloadedSize += int(missing.size());
    info_->onProgressChange(info_->downloadedSize, info_->downloadSize);
    // With 900 of 1000 on disk and 250 arriving, 100 are written and the answer is false. That is
    // no failure: End finds the size reached and goes on to Check.
    return missing.size() == bytes.size();
}

void BreakPointDownloader::End(const Http::Answer& answer) {
    file_.close();
    // The order of these tests matters. A write error comes first, since Receive refused the bytes
    // and the state says nothing of why. A reached size comes next, even if the request was cut
    // off after it.
    if (writeError_) return FailToWrite(writeError_);
    if (info_->downloadedSize >= info_->downloadSize) return Check();
    // The part stays, and the next attempt goes on behind it.
    if (answer.state != Http::State::Finished) {
        info_->result = DownloadResult::ServerUnreachable;
        return Fail("rep=null");
    }
    // A good answer that was too short goes to Check as well; its MD5 doesn't match, so the part
    // is thrown away.
    if (answer.IsGood()) return Check();
    DebugUtil::Log("Unexpected response from server: {0}, StatusCode = {1}", info_->url, answer.status);
    // 416 means that the server has nothing in the range asked for, so going on from this part
    // would fail each time.
    if (answer.status == 416) DeletePart(*info_);
    info_->result = DownloadResult::Failed;
    Fail(std::to_string(answer.status));
}

// A large file takes longer than a frame has, and so does the disk.
class BreakPointDownloader::FileCheck : public Task {
public:
    // The path is copied, since Execute may still be running when the downloader is gone.
    explicit FileCheck(const std::shared_ptr<BreakPointDownloader>& owner)
        : owner_(owner), file_(owner->info_->tempPath) {}

    void Execute() override {
        md5_ = AssetUtils::BuildFileMd5(file_);
        FileWriter::Settle(file_);
    }
    void OnFinish() override {
        // If the download was dropped meanwhile, the result is too, and nothing is moved.
        if (const auto owner = owner_.lock()) owner->OnChecked(md5_, exception);
    }

private:
    const std::weak_ptr<BreakPointDownloader> owner_;
    const std::string file_;
    std::string md5_;
};

void BreakPointDownloader::Check() {
    AsyncTaskManager::Instance().AddTask(std::make_unique<FileCheck>(shared_from_this()));
}

void BreakPointDownloader::OnChecked(const std::string& md5, std::exception_ptr error) {
    try {
        // Thrown again to learn its type: file errors become a failed attempt, others pass on to
        // the caller.
        if (error) std::rethrow_exception(error);
    } catch (const std::filesystem::filesystem_error& fault) {
        return FailToWrite(fault.code());
    }
    if (md5 != info_->fileMd5) {
        DebugUtil::Log("md5 error, retry download:{0} =>{1} ## {2}", info_->tempPath, md5, info_->fileMd5);
        // Appending to wrong bytes could never make the file right.
        DeletePart(*info_);
        info_->result = DownloadResult::Md5Error;
        return Fail("md5");
    }
    std::error_code notMoved;
    // Both paths lie in the same folder, so the move replaces an older file in one step and nobody
    // finds half of one.
    std::filesystem::rename(info_->tempPath, info_->savePath, notMoved);
    if (notMoved) return FailToWrite(notMoved);
    DebugUtil::Log("md5 check success, move temp to final :{0}", info_->fileName);
    info_->result = DownloadResult::Success;
    BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_DOWNLOAD_FILE_SUCCESS,
                                              {info_->fileName, std::to_string(info_->downloadedSize)});
    // Before the answer, which may load the new bundle at once.
    if (!info_->isForUpdate) TellStage(*info_, DownloadFileEvent::Finished);
    // The manager lets go of this object here; the caller's own pointer keeps it alive until the
    // return.
    DownloadManager::Instance().FinishDownloadTask(info_);
}

void BreakPointDownloader::FailToWrite(std::error_code error) {
    const char* stage = Utils::IsDiskFull(error) ? DownloadFileEvent::DiskFull : "IOException";
    DebugUtil::Log("An error occured while downloading {0} due to {1}.Cancelling!", info_->tempPath,
                   error.message());
    // What room is left belongs to the player's progress, and another try would take it again.
    if (Utils::IsDiskFull(error)) {
        DeletePart(*info_);
        // With no attempts left, RetryDownload answers those who wait instead of queueing the file
        // again.
        info_->retry = 0;
    }
    // Set before the event: a listener may abort the download, and writing this later would cover
    // the ForceAbort that RetryDownload looks for.
    info_->result = DownloadResult::Failed;
    TellStage(*info_, stage);
    Fail(stage);
}

// The result has to be set before this call, because those who wait get it when no attempt is
// left.
void BreakPointDownloader::Fail(const std::string& reason) {
    BIManager::Instance().SendCommonGameEvent(
        BiEventCommon::COMMON_GAME_EVENT_TYPE_DOWNLOAD_FILE_FAILURE,
        {info_->fileName, std::to_string(info_->downloadedSize), reason});
    DownloadManager::Instance().RetryDownload(info_);
}
