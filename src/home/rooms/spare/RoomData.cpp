/*
 * Tells whether a room is open and how many nodes are unfinished, and starts it over.
 */
#include "home/rooms/RoomData.h"

#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "storage/records/StorageHome.h"

bool RoomData::Unlocked() const { return RoomManager::Instance().IsRoomUnlocked(roomId_); }
int RoomData::GetUnFinishedNodeCount() const { return int(nodes_.size()) - GetFinishedNodeCount(); }

void RoomData::Reset() {
    // The old records must go before Open(), not after it.
    for (const TableRoom_Node* node : nodes_) Storage()->Nodes.Remove(node->id);
    Open();
}
