#pragma once

#include <functional>
#include <queue>
#include <string>

#include "framework/Manager.h"

// Fetches plain addresses into memory, a few at a time.
class CustomDownloadSubsystem : public Manager<CustomDownloadSubsystem> {
public:
    static constexpr int MaxDownloadCount = 4;

    using Answer = std::function<void(bool ok, const std::string& body)>;
    // Answers once, from the next frame on: whether it has come, and what.
    void Download(const std::string& fileUrl, Answer callback);
    // Forgets those that haven't begun; nobody answers for them.
    void CancelAllDownloading() { pendingDownloads_ = {}; }
    int CurrentDownloadCount() const { return currentDownloadCount_; }

    void Frame() override;

private:
    struct DownloadInfo {
        std::string fileUrl;
        Answer callback;
    };
    void Start(const DownloadInfo& download);

    std::queue<DownloadInfo> pendingDownloads_;
    int currentDownloadCount_ = 0;
};
