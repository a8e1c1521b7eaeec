#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "home/rooms/RoomNode.h"

class StorageItem;
class StorageNode;
class StorageRoom;
struct RoomDataJson;
struct RoomRewardJson;

// What the player has made of one room: which of its nodes he owns and what stands there. It asks the save
// each time, since the whole progress may be replaced. Operations that return a record make it when there is
// none yet; so do GetItemStatus and NodeFullTest.
class RoomData {
public:
    // An std::runtime_error when the tables don't know the room.
    explicit RoomData(int roomId);

    int RoomId() const { return roomId_; }
    // Which look of the room the player has; it stays the same from the day on which the room opened.
    int GetRoomResID() const { return resId_; }
    const RoomDataJson& RoomConfig() const { return *config_; }
    const std::string& Sound_id() const;
    std::string UIAtlasName() const;
    bool IsToBeContinuedRoomLevel() const;
    // Whether pieces of this room are on offer in a shop of their own.
    bool HasFurnitureShop() const;

    // ---- Nodes ----

    // The rows of its nodes, in the order of the table.
    const std::vector<const TableRoom_Node*>& GetAllNode() const { return nodes_; }
    RoomNode::Status GetNodeStatus(std::int64_t nodeId) const;  // Lock without a record.
    bool IsNodeOwned(std::int64_t nodeId) const { return GetNodeStatus(nodeId) == RoomNode::Status::Own; }
    bool IsNodeUnlocked(std::int64_t nodeId) const {
        return GetNodeStatus(nodeId) == RoomNode::Status::Unlock;
    }
    // What the player has chosen there; empty: nothing yet.
    std::string GetNodeSelectedItemId(std::int64_t nodeId) const;
    bool IsNodeInstalled(std::int64_t nodeId) const { return !GetNodeSelectedItemId(nodeId).empty(); }
    // Whether something can be put up there now: it is open, and its files are here. Luxury calls nobody: who
    // doesn't want to pay for it would never be rid of the sign.
    bool CanPutUp(const TableRoom_Node& node) const;
    // Whether a node that makes this one vanish is owned.
    bool IsHidedNodeOwned(std::int64_t nodeId) const;

    Ref<StorageNode> GetNodeStorage(std::int64_t nodeId);
    void unlockNode(std::int64_t nodeId);
    void BuyNode(std::int64_t nodeId);
    void SetSelectedItem(std::int64_t nodeId, const std::string& itemId);
    // Whether a node that can't be bought yet may open now.
    bool CanUnlockNode(const TableRoom_Node& node) const;

    // ---- Pieces ----

    Ref<StorageItem> GetItemStorage(std::int64_t nodeId, const std::string& itemId);
    RoomItem::Status GetItemStatus(std::int64_t nodeId, const std::string& itemId);
    void NewStateCheckedForItem(std::int64_t nodeId, const std::string& itemId);
    // Whether the player has every piece that can be chosen there.
    bool NodeFullTest(std::int64_t nodeId);
    // The ids of all pieces that are not old, and of those that can be chosen now: where pieces are won one
    // by one, only the player's own.
    std::vector<std::string> ItemIds(std::int64_t nodeId) const;
    std::vector<std::string> Choices(const TableRoom_Node& node) const;

    // ---- Progress ----

    bool HasUnlockedNodes() const;
    int GetFinishedNodeCount() const;
    // The nodes in the order in which the player bought them; one may come twice.
    std::vector<int> NodeInstallOrder() const;
    // Whether something stands at every place that the player has opened, unless he only had to clear it;
    // IsAllInstalled remembers that it was so.
    bool AllNodeInstalledTest() const;
    bool IsAllInstalled() const;
    void SetAllNodeInstalled(bool installed);

    // The letters that this room gives, in the order in which they are earned.
    const std::map<int, const RoomRewardJson*>& AllRoomChests() const { return rewards_; }
    bool IsRewardGot(int rewardId) const;
    // Those that are due now. From then on they count as given.
    std::vector<const RoomRewardJson*> Check4NodeReward();

    // Opens the nodes that every room begins with. Those that the player has are left alone.
    void Open();

    // ---- Spare: the game does without these ----

    bool Unlocked() const;
    // Whether other nodes make this one vanish.
    bool IsHidedByOthers(std::int64_t nodeId) const { return hiders_.contains(nodeId); }
    int GetUnFinishedNodeCount() const;
    bool IsAllNodeFinished() const { return GetUnFinishedNodeCount() == 0; }
    // For developers: as on the first day.
    void Reset();

private:
    Ref<StorageRoom> Storage() const;
    Ref<StorageNode> FindNode(std::int64_t nodeId) const;

    const int roomId_;
    int resId_ = 0;
    const RoomDataJson* config_ = nullptr;
    std::vector<const TableRoom_Node*> nodes_;
    std::map<int, const RoomRewardJson*> rewards_;     // By the number of main nodes that earns them.
    std::map<std::int64_t, std::vector<int>> hiders_;  // Who makes a node vanish.
};
