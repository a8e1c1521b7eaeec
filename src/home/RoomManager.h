#pragma once

#include <functional>
#include <string>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

class Room;

// The player's rooms: which are open, and the one that is on screen.
class RoomManager : public GlobalSystem<RoomManager> {
public:
    // Whether the saved rooms are known.
    bool Inited() { return Pending("RoomManager::Inited", false); }
    int GetCurrentUnlockedRoomId() { return Pending("RoomManager::GetCurrentUnlockedRoomId", 1); }
    int GetRoomResID(int roomId) { return Pending("RoomManager::GetRoomResID", 0); }
    // The room the player is in, or none.
    Room* CurrentInRoom() { return Pending("RoomManager::CurrentInRoom", nullptr); }
    // The room the player is in, else the furthest that is open.
    int CurrentInOrMaxUnlockedRoomId() { return Pending("RoomManager::CurrentInOrMaxUnlockedRoomId", 1); }
    // The tune of the room the player is in; empty when it has none.
    std::string CurrentRoomMusic() { return Pending("RoomManager::CurrentRoomMusic", std::string()); }
    // Shows a room, and calls back when it stands.
    void PrepareRoom(int roomId, const std::function<void()>& callBack) {
        Pending("RoomManager::PrepareRoom");
        callBack();
    }
    // Puts the saved rooms in order before the title is shown again.
    void CheckExistRoomRes() { Pending("RoomManager::CheckExistRoomRes"); }
    void ExitRoom() { Pending("RoomManager::ExitRoom"); }
};
