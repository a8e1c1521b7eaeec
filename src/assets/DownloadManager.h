#pragma once

#include <functional>
#include <string>
#include <system_error>
#include <vector>

#include "framework/Manager.h"

// Brings files into the player's folder: those that came with the game, and, one after another, those of the
// resource server.
class DownloadManager : public Manager<DownloadManager> {
public:
    void SetMaxDownloadsCount(int count);
    void AbortAllDownloadTask();
};
