#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Fetches files from the resource server, one after another.
class DownloadManager : public Manager<DownloadManager> {
public:
    void SetMaxDownloadsCount(int count) { Pending("DownloadManager::SetMaxDownloadsCount"); }
    void AbortAllDownloadTask() { Pending("DownloadManager::AbortAllDownloadTask"); }
};
