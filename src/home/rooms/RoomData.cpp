/*
 * Joins the tables of one room with the player's saved record of it, and answers what is locked,
 * owned, chosen or earned. Rows, hiders and rewards are read once in the constructor, while the
 * saved room is looked up anew through Storage. A missing node record reads as locked with no
 * selection; GetNodeStorage and GetItemStorage add what is missing, so even a question such as
 * GetItemStatus may write to the save.
 */
#include "home/rooms/RoomData.h"

#include <algorithm>
#include <stdexcept>

#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/DebugUtil.h"

using NodeStatus = RoomNode::Status;

static const HomeDataConfigManager& Tables() { return HomeDataConfigManager::Instance(); }
static StorageMain& Progress() { return *StorageManager::Instance().GetStorage<StorageMain>(); }

RoomData::RoomData(int roomId) : roomId_(roomId), resId_(RoomManager::Instance().GetRoomResID(roomId)) {
    DebugUtil::Log("Gen RoomData {0}", roomId);
    config_ = Tables().GetRoomData(roomId, resId_);
    // Later methods use config_ without a null test, so a room without a config must not come into
    // being.
    if (!config_) throw std::runtime_error("the tables don't know this room");
    nodes_ = Tables().GetRoomNodesByRes(resId_);
    // Turns hideNode around: if node 5 hides 7 and 8, hiders_[7] and hiders_[8] each list 5.
    for (const TableRoom_Node* node : nodes_)
        for (const int hidden : node->hideNode) hiders_[hidden].push_back(node->id);
    // Of two letters for the same number of nodes the first counts.
    for (const RoomRewardJson* reward : Tables().GetRoomNodesRewards(resId_))
        rewards_.emplace(reward->nodeAmount, reward);
}

Ref<StorageRoom> RoomData::Storage() const { return Progress().HomeData.Rooms.Get(roomId_); }

Ref<StorageNode> RoomData::FindNode(std::int64_t nodeId) const {
    const auto room = Storage();
    return room ? room->Nodes.Get(nodeId) : nullptr;
}

const std::string& RoomData::Sound_id() const { return config_->sound_Id; }
std::string RoomData::UIAtlasName() const { return "UI" + std::to_string(config_->prefabPath_ID); }
bool RoomData::IsToBeContinuedRoomLevel() const { return Tables().IsToBeContinuedRoom(roomId_); }

bool RoomData::HasFurnitureShop() const {
    return PurchaseSubSystem::Instance().HasStore() &&
           IapDataConfigManager::Instance().IsFurnitureShopOpen(resId_);
}

// ---- Nodes ----

NodeStatus RoomData::GetNodeStatus(std::int64_t nodeId) const {
    const auto node = FindNode(nodeId);
    return node ? NodeStatus(int(node->Status)) : NodeStatus::Lock;
}

std::string RoomData::GetNodeSelectedItemId(std::int64_t nodeId) const {
    const auto node = FindNode(nodeId);
    return node ? std::string(node->SelectedItemId) : "";
}

bool RoomData::IsHidedNodeOwned(std::int64_t nodeId) const {
    const auto hiders = hiders_.find(nodeId);
    return hiders != hiders_.end() &&
           std::ranges::any_of(hiders->second, [this](int hider) { return IsNodeOwned(hider); });
}

// Adds the node's record on first use; the room's own record must be there already.
Ref<StorageNode> RoomData::GetNodeStorage(std::int64_t nodeId) {
    if (const auto known = FindNode(nodeId)) return known;
    const auto node = Storage()->Nodes.Add(nodeId);
    node->Id = nodeId;
    return node;
}

void RoomData::unlockNode(std::int64_t nodeId) {
    const auto node = GetNodeStorage(nodeId);
    // Lifts only a locked node, so a call for an owned one takes nothing away.
    if (node->Status == int(NodeStatus::Lock)) node->Status = int(NodeStatus::Unlock);
    DebugUtil::Log("unlockNode: {0}", nodeId);
}

void RoomData::BuyNode(std::int64_t nodeId) {
    GetNodeStorage(nodeId)->Status = int(NodeStatus::Own);
    // Room::Review replays the purchases in this order.
    Storage()->NodeInstallOrder.Add(int(nodeId));
}

void RoomData::SetSelectedItem(std::int64_t nodeId, const std::string& itemId) {
    GetNodeStorage(nodeId)->SelectedItemId = itemId;
}

bool RoomData::CanUnlockNode(const TableRoom_Node& node) const {
    // A node without a list doesn't open this way, while an empty list lets it open at once.
    if (!node.node_Constraint || node.IsActivityNode()) return false;
    for (const int needed : *node.node_Constraint) {
        // -6 asks for nothing, -2 for at least one piece to choose, -1 for the node among
        // ChestGainNodes, and other numbers for an owned node. So {-2, 400112} needs both a piece
        // and 400112.
        if (needed == -6) continue;
        if (needed == -2) {
            if (Choices(node).empty()) return false;
        } else if (needed == -1) {
            if (!Progress().InventoryData.ChestGainNodes.Contains(node.id)) return false;
        } else if (!IsNodeOwned(needed)) {
            return false;
        }
    }
    return true;
}

// ---- Pieces ----

Ref<StorageItem> RoomData::GetItemStorage(std::int64_t nodeId, const std::string& itemId) {
    auto& items = GetNodeStorage(nodeId)->Items;
    // Pieces are found by their id; an unknown one gets a fresh record below.
    for (int i = 0; i < items.Count(); ++i)
        if (items[i]->Id == itemId) return items[i];
    const auto item = items.Add();
    item->Id = itemId;
    return item;
}

RoomItem::Status RoomData::GetItemStatus(std::int64_t nodeId, const std::string& itemId) {
    const auto item = GetItemStorage(nodeId, itemId);
    // Locked outranks whatever Status says.
    return item->Locked ? RoomItem::Status::Lock : RoomItem::Status(int(item->Status));
}

void RoomData::NewStateCheckedForItem(std::int64_t nodeId, const std::string& itemId) {
    GetItemStorage(nodeId, itemId)->NewStatus = false;
}

std::vector<std::string> RoomData::ItemIds(std::int64_t nodeId) const {
    std::vector<std::string> ids;
    if (const RoomNodeCfg* node = Tables().GetNodeRawData(resId_, nodeId))
        for (const RoomItemCfg& item : node->ItemCfgs)
            if (!item.IsOld()) ids.push_back(item.id);
    return ids;
}

std::vector<std::string> RoomData::Choices(const TableRoom_Node& node) const {
    auto choices = ItemIds(node.id);
    const auto& won = Progress().HomeData.GainedNodeItems;
    // A lock-item node offers only pieces already won: of red and blue with blue won, blue alone
    // is left.
    if (node.IsLockItemNode())
        std::erase_if(choices, [&](const std::string& item) { return !won.Contains(item); });
    return choices;
}

bool RoomData::CanPutUp(const TableRoom_Node& node) const {
    // A place that the room's raw data lacks doesn't count, even if the tables already have it.
    return IsNodeUnlocked(node.id) && !node.IsMultiPriceNode() && Tables().GetNodeRawData(resId_, node.id);
}

bool RoomData::NodeFullTest(std::int64_t nodeId) {
    // Without a saved node the answer is false; with one but no choices it is true, since nothing
    // is left to buy.
    const TableRoom_Node* node = FindNode(nodeId) ? Tables().GetRoomNode(int(nodeId)) : nullptr;
    return node && std::ranges::none_of(Choices(*node), [&](const std::string& item) {
               return GetItemStatus(nodeId, item) == RoomItem::Status::UnBuy;
           });
}

// ---- Progress ----

bool RoomData::HasUnlockedNodes() const {
    return std::ranges::any_of(nodes_, [this](auto* node) { return CanPutUp(*node); });
}

int RoomData::GetFinishedNodeCount() const {
    return int(std::ranges::count_if(nodes_, [this](auto* node) { return IsNodeOwned(node->id); }));
}

std::vector<int> RoomData::NodeInstallOrder() const {
    const auto room = Storage();
    return room ? std::vector<int>(room->NodeInstallOrder.begin(), room->NodeInstallOrder.end())
                : std::vector<int>();
}

bool RoomData::AllNodeInstalledTest() const {
    const auto room = Storage();
    // Entry 0 is passed over, and an owned node without pieces counts as done, as it has nothing
    // to install.
    return room && std::ranges::all_of(room->Nodes, [this](const auto& entry) {
               const bool isClear = IsNodeOwned(entry.first) && ItemIds(entry.first).empty();
               return entry.first == 0 || isClear || IsNodeInstalled(entry.first);
           });
}

bool RoomData::IsAllInstalled() const {
    const auto room = Storage();
    return room && room->AllInstalled;
}

void RoomData::SetAllNodeInstalled(bool installed) {
    if (const auto room = Storage()) room->AllInstalled = installed;
}

bool RoomData::IsRewardGot(int rewardId) const {
    const auto room = Storage();
    return room && room->RoomRewards.Contains(rewardId);
}

std::vector<const RoomRewardJson*> RoomData::Check4NodeReward() {
    const auto owned = std::ranges::count_if(
        nodes_, [this](auto* node) { return node->IsMainNode() && IsNodeOwned(node->id); });
    std::vector<const RoomRewardJson*> due;
    for (const auto& [nodes, reward] : rewards_) {
        // With 5 main nodes owned and letters at 3, 5 and 8, those at 3 and 5 are due unless
        // already got.
        if (nodes < 1 || nodes > owned || IsRewardGot(reward->id)) continue;
        // Marked as got at once, so a second call won't return it; the caller has to send what it
        // receives.
        Storage()->RoomRewards.Add(reward->id);
        due.push_back(reward);
    }
    return due;
}

void RoomData::Open() {
    for (const int id : Tables().GetFirstNodes(resId_)) {
        const TableRoom_Node* node = Tables().GetRoomNode(id);
        if (!node) continue;
        // First nodes open without a look at their constraints.
        unlockNode(id);
        // What a sub-room begins with stands there already.
        if (node->hostID < 1 || node->autoInstallItem.empty() || IsNodeOwned(id)) continue;
        // Changes only the data, with none of the events, letters or extra gifts of Room::BuyNode.
        // The ownership test above keeps a repeated call from resetting the player's choice.
        BuyNode(id);
        SetSelectedItem(id, node->autoInstallItem);
    }
}
