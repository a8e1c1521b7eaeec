#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

// How a download has ended.
enum class DownloadResult {
    Unknown = -1,
    Success = 0,
    Failed = 1,
    TimeOut = 2,
    ServerUnreachable = 3,
    Md5Error = 4,
    ForceAbort = 5
};

// One file on its way from the resource server to the player's folder, as everybody who waits for it sees it.
// Whoever asks for a file that is on its way already shares its record and gets an answer of his own.
struct DownloadInfo {
    std::string fileName;  // Below the folder of bundles: "home/room1.ab".
    std::string fileMd5;
    std::string url;
    std::string savePath;
    bool isForUpdate = false;  // It waits beside its place, where it may be already.
    std::string tempPath;  // What has arrived so far. It outlives the program, and the next attempt goes on.
    float timeout = 20;    // Seconds for each request.
    int downloadSize = 0;  // Of the whole file.
    int downloadedSize = 0;   // On disk.
    int retry = 3;            // Attempts left after this one.
    bool isFinished = false;  // From the answer on.
    DownloadResult result = DownloadResult::Unknown;
    std::vector<Callback<const DownloadInfo&>> onComplete;
    // Hears after each part how many bytes are on the disk, and how many there will be.
    Signal<int, int> onProgressChange;

    // How much of it is here, from 0 to 1; nothing, when it has failed.
    float Progress() const {
        if (result == DownloadResult::Success) return 1;
        const bool isUnderWay = downloadSize > 0 && !isFinished;
        return isUnderWay ? std::min(float(downloadedSize) / float(downloadSize), 1.0f) : 0;
    }
};

// ---- Spare: the game does without these ----

// In which of the server's folders a file lies whose name carries its MD5.
enum class ActivityResType { Non = -1, Activity = 0, Bundle = 1 };
