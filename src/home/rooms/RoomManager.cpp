/*
 * Keeps the player's saved rooms in order and moves him from one to another. InitStorage must come
 * first: it gives a new player his first room and repairs older saves. Room objects are made from
 * the save by GetRoom when somebody asks, and are kept in rooms_ until the progress is replaced or
 * the manager released. PrepareRoom leads through Enter, which swaps the pictures and changes the
 * current room, and calls back some frames later. When the progress is replaced, the room on
 * screen outlives the others until the next one is entered.
 */
#include "home/rooms/RoomManager.h"

#include <algorithm>
#include <cstdlib>

#include "ads/AdSubSystem.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocaleConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "framework/RoutineManager.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "util/DebugUtil.h"

static const HomeDataConfigManager& Tables() { return HomeDataConfigManager::Instance(); }
// Asked for anew at each call; a reference kept for longer could belong to a progress that has
// been replaced.
static StorageMain& Progress() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
static StorageHome& Home() { return Progress().HomeData; }

void RoomManager::Init() {
    EventManager::Instance().Subscribe<ProfileReplacedEvent>(Bound(this, &RoomManager::OnProfileReplaced));
    // The key has to be the one that RoomResDownloadFinishEvent gives to its base.
    EventDispatcher::Instance().AddEvent("ROOM_RES_DOWNLOAD_FINISHED",
                                         Bound(this, &RoomManager::OnFilesArrived));
}

// ---- The saved rooms ----

void RoomManager::InitStorage() {
    DebugUtil::Log("Room Manager InitStorage");
    isInited_ = true;
    // No current room means a new player. Without a first world in the tables CurrentRoom stays as
    // it is, and GetCurrentUnlockedRoomId goes on answering -1.
    if (Home().CurrentRoom <= 0) {
        const WorldDataJson* first = Tables().GetFirstWorld();
        if (!first || first->roomID.empty()) return;
        Home().CurrentChapter = first->worldID;
        Home().CurrentRoom = first->roomID.front();
        UnLockRoom(first->roomID.front());
    }
    CheckExistRoomRes();
}

void RoomManager::Release() {
    // ExitRoom clears the pictures of the current room, so that room must still exist: it comes
    // before rooms_ is emptied.
    ExitRoom();
    rooms_.clear();
    isInited_ = false;
}

// Other progress has other rooms. The one on screen stays there until the player enters one of his own.
void RoomManager::OnProfileReplaced(const ProfileReplacedEvent&) {
    if (!isInited_) return;
    // Moving the room out of the map lets it survive the clear below, while currentInRoom_ still
    // points to it. At a second replacement before the player has moved on, it is already held
    // here, and the map may have another room under the same number.
    if (currentInRoom_ && !replacedRoom_) {
        replacedRoom_ = std::move(rooms_[currentInRoom_->Id()]);
        replacedRoom_->FocusOff();
    }
    rooms_.clear();
    InitStorage();
}

// Whether a new version has brought a place that he could furnish now.
static bool HasNewPlace(const RoomData& room) {
    const std::vector<int> first = Tables().GetFirstNodes(room.GetRoomResID());
    // A node without a record counts as Lock, so one that a new table has added is found here too.
    return std::ranges::any_of(room.GetAllNode(), [&](const TableRoom_Node* node) {
        return room.GetNodeStatus(node->id) == RoomNode::Status::Lock &&
               (std::ranges::count(first, node->id) || room.CanUnlockNode(*node));
    });
}

// Nobody looks for something new in a room that he has furnished long ago. Of a look that the tables don't
// know there is nothing to ask.
static void MarkRoomsWithNewPlaces() {
    const RoomManager& rooms = RoomManager::Instance();
    // A room can have several rows, one for each look; only the row of the player's own look
    // counts. The comparison comes before RoomData is made, whose constructor throws for a room
    // that the tables don't know. RoomData is used directly, so no Room is made just for looking.
    for (const RoomDataJson* row : Tables().GetAllRoomData())
        if (rooms.IsRoomUnlocked(row->roomID) && rooms.GetRoomResID(row->roomID) == row->prefabPath_ID &&
            HasNewPlace(RoomData(row->roomID)))
            UserData::Instance().AddNewRoomTag(row->roomID);
}

void RoomManager::CheckExistRoomRes() {
    // The numbers are gathered first, so that FindResource can change saved rooms without a loop
    // over them running.
    std::vector<int> open;
    for (const auto& [id, room] : Home().Rooms)
        if (room->Unlocked) open.push_back(id);
    for (const int id : open) FindResource(id);

    // This has to follow FindResource, which may only now have given room 1 the look 4901. Stories
    // and guide are set up again after the switch to the old home's data.
    const auto first = Home().Rooms.Get(1);
    if (first && first->RoomResID == oldFirstRoom && !AdSubSystem::UseOldHomeData()) {
        Progress().UseOldHomeData = 1;
        StoryDataConfigManager::Instance().InitConfigs();
        StorySubSystem::Instance().InitStoryTrigger();
        GuideSubSystem::Instance().Init();
    }

    // Must come before the loop below: Open gives the missing first nodes a state, and then they
    // would no longer count as new places.
    MarkRoomsWithNewPlaces();
    for (const int id : open) {
        const auto room = Home().Rooms.Get(id);
        // A first node without a record shows that the table has grown since the room was opened.
        // Open adds it and leaves the player's own nodes alone.
        const auto isMissing = [&](int node) { return !room->Nodes.Contains(node); };
        if (std::ranges::none_of(Tables().GetFirstNodes(room->RoomResID), isMissing)) continue;
        if (Room* reopened = GetRoom(id)) reopened->Data().Open();
        DebugUtil::Log("Reopen room {0} res {1}", id, int(room->RoomResID));
    }
}

// Saves of the first versions don't say which look a room has; its nodes begin with that number. Where a
// later table has lost the look, the room opens in today's: there is no home without one.
void RoomManager::FindResource(int roomId) {
    const auto room = Home().Rooms.Get(roomId);
    if (room->RoomResID == 0 && room->Nodes.Count() > 0) {
        // Node 410203 gives look 4102. Node 400101 gives 4001, which becomes 4901, because a save
        // without a look comes from the time of the old home.
        const int resId = std::stoi(std::to_string(room->Nodes.begin()->first).substr(0, 4));
        room->RoomResID = resId == newFirstRoom ? oldFirstRoom : resId;
    }
    const bool isKnown = Tables().HasLook(roomId, room->RoomResID) || Tables().IsToBeContinuedRoom(roomId);
    if (room->RoomResID != 0 && isKnown) return;
    // UnLockRoom picks a look only for a room that is closed or has look 0. This one is already
    // open, so without the 0 it would keep the look that the tables no longer know.
    room->RoomResID = 0;
    UnLockRoom(roomId);
}

// ---- All rooms ----

Room* RoomManager::GetRoom(int roomId) {
    if (roomId <= 0) {
        DebugUtil::LogError("获取房间错误，ID非法:{0} is no room", roomId);
        return nullptr;
    }
    if (!IsRoomUnlocked(roomId)) {
        DebugUtil::LogError("room {0} not unlocked", roomId);
        return nullptr;
    }
    // Later calls get the same object, until rooms_ is cleared.
    if (const auto known = rooms_.find(roomId); known != rooms_.end()) return known->second.get();
    try {
        return (rooms_[roomId] = std::make_unique<Room>(roomId)).get();
    } catch (const std::exception& error) {
        // No empty entry may stay behind: the search above would take it for a known room. As it
        // is, the next call tries to make the room again.
        rooms_.erase(roomId);
        DebugUtil::LogError("roomid = {0},exception{1}", roomId, error.what());
        return nullptr;
    }
}

bool RoomManager::IsRoomUnlocked(int roomId) const {
    const auto room = Home().Rooms.Get(roomId);
    return room && room->Unlocked;
}

bool RoomManager::CanFurnish(int roomId, int nodeId) {
    // Asking IsRoomUnlocked first spares the error line that GetRoom writes for a closed room.
    const Room* room = IsRoomUnlocked(roomId) ? GetRoom(roomId) : nullptr;
    if (!room) return false;
    // The look that the room has for him may lack the place.
    const auto& places = room->Data().GetAllNode();
    const auto place = std::ranges::find(places, nodeId, &TableRoom_Node::id);
    // Each node in the constraint must be owned; numbers of 0 or below ask for nothing, and an
    // empty list is fulfilled. A place without a constraint list can't be furnished.
    return place != places.end() && (*place)->node_Constraint &&
           std::ranges::all_of(*(*place)->node_Constraint, [room](int needed) {
               return needed <= 0 || room->Data().IsNodeOwned(needed);
           });
}

bool RoomManager::CanFurnish(int roomId, const std::string& itemId) {
    // atoi stops at the first character that is no digit: "400113_red" asks for node 400113.
    return CanFurnish(roomId, std::atoi(itemId.c_str()));
}

void RoomManager::UnLockRoom(int roomId) {
    const auto room = Home().Rooms.GetOrAdd(roomId);
    room->Id = roomId;
    if (Tables().IsToBeContinuedRoom(roomId)) return DebugUtil::LogError("unlock {0} Error", roomId);
    // What the player has bought belongs to the look that the room had then.
    if (!room->Unlocked || room->RoomResID == 0) {
        // Look and Unlocked are both written before GetRoom, which refuses a room that isn't open.
        // When the tables have no look for the room, it stays closed.
        const RoomDataJson* look = Tables().GetHighestPriorityRoom(roomId);
        if (!look) return;
        room->RoomResID = look->prefabPath_ID;
        room->Unlocked = true;
        DebugUtil::Log("Init room {0} res id to {1}", roomId, look->prefabPath_ID);
        if (Room* opened = GetRoom(roomId)) opened->Data().Open();
    }
    const RoomDataJson* look = Tables().GetRoomData(roomId, room->RoomResID);
    // The furthest room only moves forward: with CurrentRoom at 5, opening room 3 leaves it at 5.
    // Rooms with a negative unlock_Type never move it.
    if (look && look->unlock_Type >= 0 && Home().CurrentRoom < roomId) Home().CurrentRoom = roomId;
}

void RoomManager::UnlockRoomAfter(const Room& room) {
    // May be called again after the next room is open, since UnLockRoom lets an open room keep its
    // look and nodes.
    if (!room.IsAllMainNodesFinished()) return;
    const int next = Tables().GetNextRoomID(room.Id());
    if (next == -1) return;
    DebugUtil::Log("Unlock room {0} by pre room {1}", next, room.Id());
    UnLockRoom(next);
}

// For a room that isn't open this is the look it would open with now; 0 when the tables have none.
// Nothing is written to the save.
int RoomManager::GetRoomResID(int roomId) const {
    const auto room = Home().Rooms.Get(roomId);
    if (room && room->Unlocked && room->RoomResID != 0) return room->RoomResID;
    const RoomDataJson* look = Tables().GetHighestPriorityRoom(roomId);
    return look ? look->prefabPath_ID : 0;
}

int RoomManager::GetCurrentUnlockedRoomId() const {
    if (isInited_ && Home().CurrentRoom > 0) return Home().CurrentRoom;
    DebugUtil::LogError("RoomManager.GetCurrentUnlockedRoomId error, please init storage first!");
    return -1;
}

Room* RoomManager::MaxUnlockedRoom() {
    const int room = GetCurrentUnlockedRoomId();
    return room > 0 ? GetRoom(room) : nullptr;
}

// ---- The one on screen ----

Room* RoomManager::CurrentInOrMaxUnLockedRoom() {
    // A room of an earlier progress doesn't count as current, so while it is on screen this gives
    // the furthest room of the new progress.
    Room* current = CurrentInRoom();
    return current ? current : MaxUnlockedRoom();
}

int RoomManager::CurrentInOrMaxUnlockedRoomId() const {
    const Room* current = CurrentInRoom();
    return current ? current->Id() : GetCurrentUnlockedRoomId();
}

std::string RoomManager::CurrentRoomMusic() const {
    // Reads currentInRoom_ and not CurrentInRoom(), so a room of an earlier progress keeps its
    // tune for as long as it is seen.
    return currentInRoom_ ? currentInRoom_->Data().Sound_id() : "";
}

void RoomManager::PrepareRoom(int roomId, const std::function<void()>& callBack) {
    DebugUtil::Log("PrepareRoom {0}", roomId);
    bool isEntering = false;
    try {
        // If nobody is in a room after this, the loop goes down from the furthest open one: asked
        // for room 5 with 3 the furthest, it tries 3, 2 and 1 until one can be entered. If a room
        // is on screen already, a failure leaves the player there.
        isEntering = Enter(roomId);
        // Somebody who has no room yet needs one, whatever was asked for.
        for (int other = GetCurrentUnlockedRoomId(); !CurrentInRoom() && other > 0; --other)
            if (other != roomId) isEntering = Enter(other);
    } catch (const std::exception& error) {
        DebugUtil::LogError("room {0} can't be entered: {1}", roomId, error.what());
    }
    // Nothing new to draw, or an error: the callback comes now, so that whoever waits isn't left
    // hanging.
    if (!isEntering) return callBack();
    RoutineManager::Instance().StartRoutine(CallWhenDrawn(callBack));
}

// The first pictures of a room take longer than others; they are drawn before a curtain opens.
Routine RoomManager::CallWhenDrawn(std::function<void()> callBack) {
    for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
    callBack();
}

// Puts a room on screen. False when it can't be shown, or was there already.
bool RoomManager::Enter(int roomId) {
    // The same number isn't the same room after the progress was replaced; then it has to be
    // entered anew.
    if (currentInRoom_ && currentInRoom_->Id() == roomId && !replacedRoom_) return false;
    if (roomId <= 0) return DebugUtil::LogError("Enter room id Invalid:{0}", roomId), false;
    // Checked before GetRoom, since making a Room writes into the save. Nothing on screen has
    // changed up to the last of these checks.
    if (!ResourceUpdateSubSystem::IsResReady4Room(roomId)) return false;
    Room* room = GetRoom(roomId);
    if (!room || room->Data().IsToBeContinuedRoomLevel()) return false;

    LocaleConfigManager::Instance().AddRoomLocale(room->ResId());
    // LeaveFor clears the old room through currentInRoom_, so it runs before that is changed.
    // replacedRoom_ may own the old room and is let go only afterwards.
    LeaveFor(*room);
    currentInRoom_ = room;
    replacedRoom_.reset();
    // The exchange also takes the flag back, so the raw data is forgotten once after new files
    // have come, and before the new room's pictures are made.
    if (std::exchange(areLooksOutdated_, false)) HomeDataConfigManager::Instance().ForgetRawRoomData();
    room->InitGraphic();
    room->ResetHostLayer();
    PlayimgRoomId = roomId;
    playingChapterId_ = Tables().GetWorldIdByRoomId(roomId);
    DebugUtil::Log("currentChapterid = {0},current roomid = {1},", playingChapterId_, PlayimgRoomId);
    CountVisit(*room);
    return true;
}

// The old room's pictures go; the new one's icons come now, or the first choice in it would stutter.
void RoomManager::LeaveFor(const Room& next) {
    auto& resources = ResourcesManager::Instance();
    if (currentInRoom_) {
        currentInRoom_->ClearGraphic();
        const std::string last = std::to_string(currentInRoom_->ResId());
        // For look 4001 these are "UI4001", "Icon4001" and "4001". They go after ClearGraphic,
        // when the room no longer shows its pictures.
        for (const std::string& atlas : {"UI" + last, "Icon" + last, last})
            resources.UnloadSpriteAtlasImmediateVariant(atlas);
    }
    // Loading comes after unloading: the next room can have the same look as the last, as after a
    // replaced progress, and its icons would otherwise be dropped again.
    resources.LoadSpriteAtlasVariant("Icon" + std::to_string(next.ResId()));
}

void RoomManager::CountVisit(const Room& room) {
    auto& visits = Progress().Bi.RoomEnterCounts;
    // Only visits to a finished room add to the count. It starts from 1, so an unfinished room
    // stays at 1 however often it is entered, and once it is finished the visits make it 2, 3 and
    // so on.
    const int isFinished = room.IsAllMainNodesFinished();
    visits.Set(room.Id(), visits.Get(room.Id(), 1) + isFinished);
}

void RoomManager::ExitRoom() {
    // The pictures are cleared while the room still exists, as replacedRoom_ may own it. Unlike
    // LeaveFor, this leaves the atlases loaded.
    if (currentInRoom_) currentInRoom_->ClearGraphic();
    currentInRoom_ = nullptr;
    replacedRoom_.reset();
}

// ---- Pictures for other windows ----

SpriteName RoomManager::GetNodeIcon4Chest(int roomId, std::int64_t nodeId) const {
    // The first piece that isn't old stands for the whole node. It comes from the tables, so the
    // room need not be open and no Room is made.
    if (const RoomNodeCfg* node = Tables().GetNodeRawData(GetRoomResID(roomId), nodeId))
        for (const RoomItemCfg& item : node->ItemCfgs)
            if (!item.IsOld()) return GetItemIcon4Chest(roomId, item.id);
    return {};
}

SpriteName RoomManager::GetItemIcon4Chest(int roomId, const std::string& itemId) const {
    return RoomItem::GetItemIcon(itemId, GetRoomResID(roomId));
}
