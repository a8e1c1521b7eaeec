/*
 * Records furniture and places that come from chests or as direct gifts, and reports them. Pieces
 * pass through GiveFurniture and places through AddDecoRewardNode, and both leave the saved lists
 * alone when the thing is there already. Either kind of gift also marks its room as having
 * something new through AddNewRoomTag.
 */
#include "storage/resources/UserData.h"

#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "network/MirelBI.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/LevelChestData.h"
#include "util/DebugUtil.h"

namespace {

void ReportChest(ResourceId id, const LevelChestData& chest) {
    MirelBI::ItemChangeBI(
        int(id), 1, 1, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_WIN_CHEST, std::to_string(chest.id),
        std::to_string(StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount));
}

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageMain>()->HomeData; }

// False when the player has the piece already.
bool GiveFurniture(const std::string& id, int roomId) {
    // GainedNodeItems alone decides; a repeat changes neither the other lists nor the room's tag.
    if (Home().GainedNodeItems.Contains(id)) return false;
    DebugUtil::Log("Give node item {0} to player", id);
    Home().GainedNodeItems.Add(id);
    Home().NewItems.Add(id);
    Home().NodeItemRoom.Set(id, roomId);
    UserData::Instance().AddNewRoomTag(roomId);
    return true;
}

}  // namespace

void UserData::GainDecoChest(const LevelChestData& chest) {
    auto& gained = StorageManager::Instance().GetStorage<StorageM3Game>()->GainedDecoChest;
    // Such a chest counts once by its id: a repeat ends here, with no places, tag or report.
    if (gained.Contains(chest.id))
        return DebugUtil::LogError("DecoChest reward {0} repeated added", chest.id);
    gained.Add(chest.id);
    for (const ResData& reward : chest.resources) AddDecoRewardNode(reward.id);
    AddNewRoomTag(chest.chestRoom);
    ReportChest(ResourceId::RoomNodeInChest, chest);
}

void UserData::AddDecoRewardNode(int nodeId) {
    auto& gained = StorageManager::Instance().GetStorage<StorageMain>()->InventoryData.ChestGainNodes;
    if (gained.Contains(nodeId)) return DebugUtil::LogError("Node reward {0} repeated added", nodeId);
    gained.Add(nodeId, false);
}

void UserData::GainItemChest(const LevelChestData& chest) {
    // Here the chest's id isn't recorded. Each piece is checked by itself, so one repeat doesn't
    // hold up the others, and the single report goes out even if all were repeats.
    for (const ResData& reward : chest.resources)
        if (!GiveFurniture(reward.sid, chest.chestRoom))
            DebugUtil::LogError("item {0} already give to player", reward.sid);
    ReportChest(ResourceId::NodeItemChest, chest);
}

void UserData::GiveNodeItemDirectly(const std::string& id, int roomId, Reason r, const std::string& data1,
                                    const std::string& data2, const std::string& data3,
                                    const std::string& data4) {
    if (!GiveFurniture(id, roomId))
        return DebugUtil::LogError("directly give item {0} already give to player", id);
    MirelBI::ItemChangeBI(int(ResourceId::NodeItemChest), 1, 1, r, data1, data2, data3, data4);
}

void UserData::AddNewRoomTag(int roomId) {
    const bool isAtHome = SceneFsm::Instance().GetCurrSceneType() == SceneType::Home;
    // Away from home no room counts as entered, so the tag is set even for the room the player was
    // last in. At home the room around him gets none.
    const Room* room = isAtHome ? RoomManager::Instance().CurrentInRoom() : nullptr;
    if (room && room->Id() == roomId) return;
    auto& rooms = Home().NewRoomList;
    if (!rooms.Contains(roomId)) rooms.Add(roomId);
    if (isAtHome) UIMainGroupController::UpdateNewState();
}
