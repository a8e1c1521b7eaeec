#pragma once

#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Fetches new rooms, events and basic resources from the resource server while the player plays.
class ResourceUpdateSubSystem : public GlobalSystem<ResourceUpdateSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {}

    // ---- What must be here before the game can go on ----

    bool IsBasicResourceNeedUpdate() {
        return Pending("ResourceUpdateSubSystem::IsBasicResourceNeedUpdate", false);
    }
    // Fetches it; one of the two is called once, when it has ended.
    void DownLoadBasicUpdateFiles(Callback<> succeeded, Callback<> failed) {
        Pending("ResourceUpdateSubSystem::DownLoadBasicUpdateFiles");
        succeeded();
    }
    float BasicDownloadProgress() { return Pending("ResourceUpdateSubSystem::BasicDownloadProgress", 1.0f); }

    // ---- Rooms, one after the other while the player plays ----

    // Whether a room can be entered with the files that are here.
    bool IsResReady4Room(int roomId) { return Pending("ResourceUpdateSubSystem::IsResReady4Room", true); }
    // Looks which rooms still lack files, this one first.
    void CheckAllRoomRes(int firstRoom) { Pending("ResourceUpdateSubSystem::CheckAllRoomRes"); }
    // Fetches them, or goes on where it had to pause.
    void DownloadRoomRes() { Pending("ResourceUpdateSubSystem::DownloadRoomRes"); }
    bool HasRoomResToDownLoad() { return Pending("ResourceUpdateSubSystem::HasRoomResToDownLoad", false); }
    bool IsDownloadingRoomRes() { return Pending("ResourceUpdateSubSystem::IsDownloadingRoomRes", false); }
    // Whether it may begin without being asked: never on mobile data, nor before the first levels.
    bool CanAutoDownload() { return Pending("ResourceUpdateSubSystem::CanAutoDownload", false); }
    // How much of all waiting rooms is here: from 0 to 1, and as "(3/10)30%".
    float GetDownloadProcess() { return Pending("ResourceUpdateSubSystem::GetDownloadProcess", 1.0f); }
    std::string GetDownloadProcessString() {
        return Pending("ResourceUpdateSubSystem::GetDownloadProcessString", "(0/0)0%");
    }
    // Whether one room waits or is on its way, and how much of it is here.
    bool IsRoomInDownloading(int roomId) {
        return Pending("ResourceUpdateSubSystem::IsRoomInDownloading", false);
    }
    float GetRoomDownloadProgress(int roomId) {
        return Pending("ResourceUpdateSubSystem::GetRoomDownloadProgress", 1.0f);
    }
    std::string GetRoomDownloadProgressString(int roomId) {
        return Pending("ResourceUpdateSubSystem::GetRoomDownloadProgressString", "0/0");
    }

    // ---- Something that is wanted now ----

    // The files of one room resource; only the last one who asks for it hears whether they have come.
    void Check4RoomRes(int resId, Callback<bool> finished) {
        Pending("ResourceUpdateSubSystem::Check4RoomRes");
        finished(true);
    }
    // The bundles of the events that are open.
    void UpdateActivityRes(const std::vector<std::string>& openRes, Callback<bool> finished) {
        Pending("ResourceUpdateSubSystem::UpdateActivityRes");
        finished(true);
    }
};
