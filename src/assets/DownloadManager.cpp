#include "assets/DownloadManager.h"

#include "engine/system/Pending.h"

void DownloadManager::SetMaxDownloadsCount(int count) { Pending("DownloadManager::SetMaxDownloadsCount"); }

void DownloadManager::AbortAllDownloadTask() { Pending("DownloadManager::AbortAllDownloadTask"); }
