#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Fetches new rooms, events and basic resources from the resource server while the player plays.
class ResourceUpdateSubSystem : public GlobalSystem<ResourceUpdateSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {}
    // Whether anything must be fetched before the game can go on.
    bool IsBasicResourceNeedUpdate() {
        return Pending("ResourceUpdateSubSystem::IsBasicResourceNeedUpdate", false);
    }
    // Fetches it; one of the two is called when it has ended.
    float BasicDownloadProgress() { return Pending("ResourceUpdateSubSystem::BasicDownloadProgress", 1.0f); }
    // Whether a room can be entered with the files that are here.
    bool IsResReady4Room(int roomId) { return Pending("ResourceUpdateSubSystem::IsResReady4Room", true); }
    // Whether its files are on their way, and how much of them is here.
    bool IsRoomInDownloading(int roomId) {
        return Pending("ResourceUpdateSubSystem::IsRoomInDownloading", false);
    }
    float GetRoomDownloadProgress(int roomId) {
        return Pending("ResourceUpdateSubSystem::GetRoomDownloadProgress", 1.0f);
    }
    // Looks which rooms still lack files, this one first.
    void CheckAllRoomRes(int firstRoom) { Pending("ResourceUpdateSubSystem::CheckAllRoomRes"); }
    bool IsDownloadingRoomRes() { return Pending("ResourceUpdateSubSystem::IsDownloadingRoomRes", false); }
    bool HasRoomResToDownLoad() { return Pending("ResourceUpdateSubSystem::HasRoomResToDownLoad", false); }
};
