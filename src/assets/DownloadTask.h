#pragma once

#include <memory>
#include <string>
#include <vector>

#include "assets/formats/VersionInfo.h"
#include "engine/data/OrderedMap.h"
#include "engine/objects/Callback.h"

struct DownloadInfo;

// Files that are only worth something together: an update, a room, the pictures of an event. They wait beside
// their places until all of them are there, and go in together. Its owner hears once how it ended; when the
// task goes before, the next one finds what has come.
class DownloadTask : public Object {
public:
    // Files by their bundle keys, with their MD5. The resource is that of the room they belong to.
    DownloadTask(OrderedMap<std::string> files, Callback<bool> finished, int roomResId = 0);

    // The first file that can't be had ends the task. With this set, the others are waited for and go in
    // without it.
    bool WaitsForAll = false;

    // Without files it succeeds at once.
    void Start();
    // Another one hears of the end, in place of the first.
    void RefreshCB(Callback<bool> finished) { finished_ = std::move(finished); }

    bool Finished() const { return hasFinished_; }
    int RoomResID() const { return roomResId_; }
    int FileCount() const { return int(files_.size()); }
    int DownloadedCount() const { return int(downloaded_.size()); }
    // From 0 to 1. What has arrived of a file counts as well: a large one takes a while.
    float Progress() const;

private:
    void OnFile(const DownloadInfo& file);
    void Finish(bool success);

    const OrderedMap<std::string> files_;
    const VersionInfo offered_;  // The server may have a newer one when they have come.
    const int roomResId_;
    Callback<bool> finished_;
    std::vector<std::shared_ptr<const DownloadInfo>> infos_;
    std::vector<std::string> downloaded_;
    int ended_ = 0;
    bool hasFinished_ = false;
};
