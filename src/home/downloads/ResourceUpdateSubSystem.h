#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/objects/Callback.h"
#include "framework/SubSystem.h"

class DownloadTask;

// Decides which files of the resource server the game needs, and fetches them: what has changed before the
// game begins, new rooms while the player plays, an event's pictures when it opens.
class ResourceUpdateSubSystem : public GlobalSystem<ResourceUpdateSubSystem>, public IUpdatable {
public:
    ResourceUpdateSubSystem();
    ~ResourceUpdateSubSystem() override;
    void Update(float deltaTime) override;

    // ---- What must be here before the game can go on ----

    bool IsBasicResourceNeedUpdate();
    // Fetches it; one of the two is called once, when it has ended.
    void DownLoadBasicUpdateFiles(Callback<> succeeded, Callback<> failed);
    float BasicDownloadProgress() const;

    // ---- Rooms, one after the other while the player plays ----

    // Whether a room can be entered with the files that are here. What came with the game and is missing is
    // installed anew first.
    static bool IsResReady4Room(int roomId);
    // Whether the server has no newer ones.
    bool IsNewest4Room(int roomId) const;
    // Looks which rooms still lack files, this one first.
    void CheckAllRoomRes(int firstRoom);
    // Fetches them, or goes on where it had to pause.
    void DownloadRoomRes();
    bool HasRoomResToDownLoad() const { return !rooms_.empty(); }
    bool IsDownloadingRoomRes() const { return isDownloadingRoom_; }
    // Whether it may begin without being asked: never on mobile data, nor before the first levels.
    bool CanAutoDownload() const;
    // How much of all waiting rooms is here: from 0 to 1, and as "(3/10) 30%".
    float GetDownloadProcess() const;
    std::string GetDownloadProcessString() const;
    // Whether one room waits or is on its way, and how much of it is here.
    bool IsRoomInDownloading(int roomId) const { return FindRoom(roomId); }
    float GetRoomDownloadProgress(int roomId) const;
    std::string GetRoomDownloadProgressString(int roomId) const;

    // ---- Something that is wanted now ----

    // The files of one room resource; only the last one who asks for it hears whether they have come.
    void Check4RoomRes(int resId, Callback<bool> finished);
    // How much of that is here, from 0 to 1; 0 when nobody has asked.
    float GetRoomResProgress(int resId) const;
    // The bundles of the events that are open.
    void UpdateActivityRes(const std::vector<std::string>& openRes, Callback<bool> finished);

private:
    using Files = OrderedMap<std::string>;  // MD5s by bundle key.

    // A room that waits. Only the first one is on its way.
    struct DownloadingRoom {
        int room_id;
        Files downloadRes;
        std::unique_ptr<DownloadTask> task;

        int Downloaded() const;
    };

    std::optional<Files> GetNeededUpdateFiles4Room(int roomId) const;
    static Files GetNeededUpdateFiles4RoomRes(int resId);
    static Files OptimizeUpdateFiles(const Files& files);
    const DownloadingRoom* FindRoom(int roomId) const;
    void DownloadFirstRoom();
    void OnRoomDownloadFinished();
    static void CheckFinishRoom(int roomId);
    static Callback<bool> WhenArrived(int resId, Callback<bool> finished);
    int DownloadedOfRooms() const;
    int FilesOfRooms() const;
    DownloadTask& Run(std::unique_ptr<DownloadTask> task);

    Files basicUpdateFiles_;
    std::unique_ptr<DownloadTask> basic_;
    std::vector<DownloadingRoom> rooms_;
    bool isDownloadingRoom_ = false;
    int downloadedRoomResCount_ = 0;  // Files of rooms that are complete, since the first one began.
    std::vector<std::unique_ptr<DownloadTask>> runningTasks_;
};
