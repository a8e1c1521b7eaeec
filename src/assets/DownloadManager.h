#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <system_error>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/objects/Callback.h"
#include "framework/Manager.h"

class BreakPointDownloader;
struct DownloadInfo;
enum class ActivityResType;
namespace Http {
struct Answer;
}

// Brings files into the player's folder: the bundles that came with the game, and, one after another, those
// of the resource server.
class DownloadManager : public Manager<DownloadManager> {
public:
    // Fetches a file of the resource server, named by its bundle key, from the next frame on. Whatever
    // happens, `onComplete` comes once, and never inside this call.
    std::shared_ptr<DownloadInfo> DownloadInSeconds(const std::string& filename, const std::string& md5,
                                                    Callback<const DownloadInfo&> onComplete);
    // Fetches one of several files that only fit together: it waits beside its place, for
    // VersionManager::TakeUpdate.
    std::shared_ptr<DownloadInfo> DownloadForUpdate(const std::string& filename, const std::string& md5,
                                                    Callback<const DownloadInfo&> onComplete);
    // How many files may be on their way at the same time.
    void SetMaxDownloadsCount(int count);
    // Nothing more is written, and the next frame answers with ForceAbort.
    void AbortAllDownloadTask();
    // The files, by their bundle keys, that the player lacks or has with another MD5.
    OrderedMap<std::string> FiterUpdateFiles(const OrderedMap<std::string>& files);

    void Frame() override;

    // The two ends of an attempt, for the downloader: another one follows while there are any left, or
    // everybody who waits gets his answer.
    void RetryDownload(const std::shared_ptr<DownloadInfo>& info);
    void FinishDownloadTask(const std::shared_ptr<DownloadInfo>& info);

    // Copies bundles, named without their ending, from folder to folder, some megabytes a frame. Each file is
    // replaced whole. `onError` hears of each one that can't be copied, and after a full disk those are all
    // that are left; `onComplete` comes once, when all have ended, even when there is nothing to copy.
    void CopyBundleToDownloadFolder(
        const std::string& sourceFolderName, const std::string& desFolderName,
        const std::vector<std::string>& fileNames, std::function<void()> onComplete,
        std::function<void(const std::string& fileName, std::error_code error)> onError, bool clearDir);
    // How much of the running copies is done, from 0 to 1.
    float CopyProgress() const;

    // ---- Spare: the game does without these ----

    // Fetches a file from another folder of the server. It comes to where its name alone says.
    std::shared_ptr<DownloadInfo> DownloadInSeconds(const std::string& directoryName,
                                                    const std::string& filename, const std::string& md5,
                                                    Callback<const DownloadInfo&> onComplete,
                                                    Callback<int, int> onProgressChange = {});
    // The same for a file whose name carries its MD5: "a_b_c_d.ab" becomes "a/b.ab", with the MD5 "d".
    std::shared_ptr<DownloadInfo> DownloadInSeconds(const std::string& directoryName,
                                                    const std::string& fileNameWithMd5,
                                                    ActivityResType resType,
                                                    Callback<const DownloadInfo&> onComplete);
    // As AbortAllDownloadTask, for one file.
    void AbortDownloadTask(const std::string& fileName);
    // Ends all, for a routine that goes on when everybody has his answer.
    RoutineHandle StopAllDownloadTask();

private:
    // Digests take a while, and the same files are asked for again and again.
    struct KnownFile {
        std::uintmax_t size = 0;
        std::filesystem::file_time_type changed;
        std::string md5;
    };
    std::string Md5Of(const std::string& fileName);

    // A file whose turn has come: first its size is asked for, then its bytes.
    struct DownloadingTask {
        std::shared_ptr<DownloadInfo> info;
        std::int64_t headRequest = 0;
        std::shared_ptr<BreakPointDownloader> downloader;
    };

    std::shared_ptr<DownloadInfo> Enqueue(const std::string& fileName, const std::string& md5,
                                          const std::string& url, bool isForUpdate,
                                          Callback<const DownloadInfo&> onComplete);
    bool StartNext();
    void StartTask(const std::shared_ptr<DownloadInfo>& info);
    void AskForSize(DownloadingTask& task);
    void OnSize(const std::shared_ptr<DownloadInfo>& info, const Http::Answer& answer);
    void AbortWhere(const std::function<bool(const DownloadInfo&)>& isMeant);

    Routine CopyAll(std::shared_ptr<class BundleCopy> copy, std::function<void()> onComplete);

    std::vector<std::shared_ptr<class BundleCopy>> copies_;
    std::map<std::string, KnownFile> knownFiles_;
    int maxDownloads_ = 4;
    std::deque<std::shared_ptr<DownloadInfo>> pendingDownloads_;
    std::map<std::string, DownloadingTask> downloadingTasks_;  // By file name.
    std::vector<std::shared_ptr<DownloadInfo>> aborted_;       // Not answered yet.
};
