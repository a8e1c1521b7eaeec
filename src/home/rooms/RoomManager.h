#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/draw/Sprite.h"
#include "framework/SubSystem.h"
#include "home/rooms/Room.h"

class BaseEvent;
class ProfileReplacedEvent;

// The player's rooms: which are open, which one is on screen, and the way from one to the next.
class RoomManager : public GlobalSystem<RoomManager>, public IInitable {
public:
    void Init() override;

    // Takes over the saved home: a new player gets his first room, an old save is put in order. The tables
    // must be known.
    void InitStorage();
    void Release() override;
    // Whether the saved rooms are known.
    bool Inited() const { return isInited_; }
    // Puts saved rooms in order that older versions have left behind.
    void CheckExistRoomRes();

    // ---- All rooms ----

    // A room that is open to the player; none, with an error line, for all others. Making it writes into the
    // save, so ask GetRoomResID and IsRoomUnlocked only to look something up.
    Room* GetRoom(int roomId);
    bool IsRoomUnlocked(int roomId) const;
    // Whether the player would find something that he wins when he comes home: its room is open, and all that
    // its place comes after stands there. It is a place of the room, or a piece for one: "400113_red".
    bool CanFurnish(int roomId, int nodeId);
    bool CanFurnish(int roomId, const std::string& itemId);
    // Opens a room to the player; one that is open keeps all it has.
    void UnLockRoom(int roomId);
    // Opens the next room when all main nodes of this one are owned.
    void UnlockRoomAfter(const Room& room);
    int GetRoomResID(int roomId) const;

    // The furthest room that is open, -1 before InitStorage.
    int GetCurrentUnlockedRoomId() const;
    Room* MaxUnlockedRoom();

    // ---- The one on screen ----

    // The room the player is in, or none. One of an earlier progress can still be seen, and takes no orders.
    Room* CurrentInRoom() const { return replacedRoom_ ? nullptr : currentInRoom_.Get(); }
    // The room the player is in, else the furthest that is open. Windows act on this one.
    Room* CurrentInOrMaxUnLockedRoom();
    int CurrentInOrMaxUnlockedRoomId() const;
    int PlayimgRoomId = 0;  // The room entered last; 0: none yet.
    // The tune of the room the player is in; empty when it has none.
    std::string CurrentRoomMusic() const;

    // Shows a room, and calls back exactly once: when it stands, or at once when there is nothing to wait
    // for. A room that can't be shown leaves the one on screen where it is, or gives way to the furthest open
    // one.
    void PrepareRoom(int roomId, const std::function<void()>& callBack);
    void ExitRoom();

    // Pictures of furniture for windows far from the room; empty when there is none.
    SpriteName GetNodeIcon4Chest(int roomId, std::int64_t nodeId) const;
    SpriteName GetItemIcon4Chest(int roomId, const std::string& itemId) const;

    // ---- Spare: the game does without these ----

    // The open room with this resource, or 0 with an error line.
    int GetUnlockRoomByResID(int resId) const;
    int GetCurrentChapterId() const;
    int GetMaxUnlockChapterId() const;
    // The room comes closer from afar.
    void PlayRoomZoom(Callback<> cb);

private:
    // The living room, and how it was in the old home.
    static constexpr int newFirstRoom = 4001, oldFirstRoom = 4901;

    void OnProfileReplaced(const ProfileReplacedEvent& event);
    void OnFilesArrived(const BaseEvent&) { areLooksOutdated_ = true; }
    void FindResource(int roomId);
    bool Enter(int roomId);
    void LeaveFor(const Room& next);
    void CountVisit(const Room& room);
    static Routine CallWhenDrawn(std::function<void()> callBack);

    std::map<int, std::unique_ptr<Room>> rooms_;
    Ref<Room> currentInRoom_;
    std::unique_ptr<Room> replacedRoom_;  // The one on screen, when it is of an earlier progress.
    bool areLooksOutdated_ = false;       // Newer files have come. The room on screen stays as it is.
    bool isInited_ = false;
    int playingChapterId_ = 0;
};
