/*
 * Builds a room's nodes on screen from its view config and saved state, works out which nodes to
 * suggest, switches sub-rooms and measures progress. Ownership and choices come from data_, which
 * is there from construction on, while nodes_ and graphic_ are filled by InitGraphic and emptied
 * by ClearGraphic. Row finds an id in the tables and FindNode among the nodes on screen; one may
 * know an id that the other doesn't.
 */
#include "home/rooms/Room.h"

#include <algorithm>

#include "core/events/EventDispatcher.h"
#include "home/formats/HomeViewConfig.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomEvents.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/view/RoomGraphic.h"
#include "network/MirelBI.h"
#include "shop/IapDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/DebugUtil.h"

// data_ is declared ahead of design_, so the config is loaded when the size is picked.
Room::Room(int roomId)
    : data_(roomId), design_(data_.RoomConfig().resolutionType == 1 ? Vec2{1625, 966} : Vec2{1690, 1022}) {
    // Goes before the suggestions, since what it gives is owned from then on and may meet the
    // constraints of further nodes.
    GiveMissing();
    UpdateCurrentSuggestNode();
}
// Defined here because the unique_ptr to RoomGraphic needs the full type, which the header only
// declares.
Room::~Room() = default;

void Room::OutStatus() {
    if (Room* room = RoomManager::Instance().CurrentInOrMaxUnLockedRoom()) room->SetStatus(Status::Out);
}

void Room::WaitingStatus() {
    if (Room* room = RoomManager::Instance().CurrentInOrMaxUnLockedRoom()) room->SetStatus(Status::Waiting);
}

// ---- Its nodes ----

void Room::InitGraphic() {
    // initNodes only appends, so a second call without this would leave the old nodes beside the
    // new ones.
    ClearGraphic();
    graphic_ = std::make_unique<RoomGraphic>(Id(), ResId());
    initCamera();
    initNodes();
    initItemFromStorage();
}

void Room::ClearGraphic() {
    // Nodes were built on the graphic's transform, so they go before it does.
    nodes_.clear();
    graphic_.reset();
    status_ = Status::Out;
}

SceneObject* Room::transform() const { return graphic_ ? graphic_->transform() : nullptr; }

void Room::initNodes() {
    const HomeViewConfig* view = HomeDataConfigManager::Instance().GetRawRoomData(ResId());
    if (!view) return;
    for (const RoomNodeCfg& node : view->roomNodes) {
        if (const TableRoom_Node* row = Row(node.id))
            nodes_.push_back(std::make_unique<RoomNode>(node, *row, *this, transform()));
        else
            DebugUtil::LogWarning("gameconfig is null:{0}", node.id);
    }
    // Tables may come before the room's files, and know more.
    for (const TableRoom_Node* row : data_.GetAllNode())
        if (!FindNode(row->id)) DebugUtil::LogWarning("room {0} has no place for {1} yet", ResId(), row->id);
    UpdateShow4HostLayer();
}

void Room::initItemFromStorage() {
    for (const auto& node : nodes_) ShowSaved(*node);
}

// A node hidden by an owned one gets no piece, one not owned yet shows its old item, and an owned
// clean node gets nothing.
void Room::ShowSaved(RoomNode& node) {
    if (data_.IsHidedNodeOwned(node.Id())) return;
    if (!data_.IsNodeOwned(node.Id())) return node.ShowOldItem();
    if (node.IsCleanNode()) return;
    std::string piece = data_.GetNodeSelectedItemId(node.Id());
    // A later version may no longer have it. An empty place couldn't be touched any more.
    const auto choices = node.ItemListWithOutOld();
    // Only what is shown falls back to the first choice; the saved selection keeps its id.
    if (!node.GetItem(piece) && !choices.empty()) piece = choices.front()->Id();
    node.SetItem(piece, false);
}

const TableRoom_Node* Room::Row(std::int64_t nodeId) const {
    const auto& rows = data_.GetAllNode();
    const auto found = std::ranges::find(rows, nodeId, &TableRoom_Node::id);
    return found == rows.end() ? nullptr : *found;
}

RoomNode* Room::FindNode(std::int64_t nodeId) const {
    const auto found = std::ranges::find_if(nodes_, [&](const auto& node) { return node->Id() == nodeId; });
    return found == nodes_.end() ? nullptr : found->get();
}

RoomNode* Room::GetNode(std::int64_t nodeId) const {
    RoomNode* node = FindNode(nodeId);
    if (!node) DebugUtil::LogError("Node not found:{0}", nodeId);
    return node;
}

void Room::SetItem(std::int64_t nodeId, const std::string& itemId, bool change) {
    if (RoomNode* node = FindNode(nodeId)) node->SetItem(itemId, change);
}

// ---- What can be done next ----

void Room::UpdateCurrentSuggestNode() {
    suggested_.clear();
    for (const TableRoom_Node* node : data_.GetAllNode())
        if (IsSuggested(*node)) suggested_.push_back(node);
}

// Besides answering, this opens a locked node whose constraints are met, and writes that to the
// save.
bool Room::IsSuggested(const TableRoom_Node& node) {
    const bool isOwned = data_.IsNodeOwned(node.id);
    // Tested ahead of the bind-give rule, so that rule can't take the suggestion from an owned
    // node with a hostID at layer 0.
    if (node.hostID >= 1 && isOwned && layer_ == 0) return true;
    if (node.IsBindGiveNode()) return false;
    if (isOwned) {
        const auto& isNew = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.NewItems;
        return node.IsLockItemNode() && std::ranges::any_of(data_.ItemIds(node.id), [&](const auto& item) {
                   return isNew.Contains(item);
               });
    }
    // The unlock is saved before the layer test below, so a node of another layer opens too,
    // though it isn't suggested.
    if (!data_.IsNodeUnlocked(node.id)) {
        if (!data_.CanUnlockNode(node)) return false;
        data_.unlockNode(node.id);
    }
    return node.hostGroup == layer_;
}

// ---- Sub-rooms ----

void Room::SetHostLayer(int layer, bool force_jump) {
    // From layer 2, a plain call for 3 only logs, and going back to 0 needs force as well, which
    // ResetHostLayer gives.
    if (layer_ != 0 && !force_jump) return DebugUtil::LogError("Recursive Layer {0}", layer);
    if (layer > 0)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_ROOM_SUB_LAYER_ENTER, std::to_string(ResId()),
                               std::to_string(layer));
    RoomLayerChangeEvent change;
    change.room_id = Id();
    change.res_id = ResId();
    change.layer_from = layer_;
    // layer_from already holds the old value. The nodes are switched before the event goes out, so
    // listeners find the new layer in place.
    change.layer_to = layer_ = layer;
    UpdateShow4HostLayer();
    EventDispatcher::Instance().DispatchEvent(change);
}

void Room::ResetHostLayer() { SetHostLayer(0, true); }

void Room::UpdateShow4HostLayer() {
    // Numbers below 1 fit every layer. In layer 2, a node with hostID 0 and hostGroup 2 shows,
    // while hostID 1 hides it whatever its group.
    const auto isHere = [this](int layer) { return layer < 1 || layer == layer_; };
    for (const auto& node : nodes_)
        node->Show(isHere(node->Config().hostID) && isHere(node->Config().hostGroup));
}

bool Room::HasUnlockedNodesAtLayer(int layer) const {
    return std::ranges::any_of(data_.GetAllNode(), [&](const TableRoom_Node* node) {
        return node->hostGroup == layer && data_.CanPutUp(*node);
    });
}

// ---- Parts that depend on other nodes ----

// Tells those that show a part of themselves along with this node's piece.
void Room::NodeItemChanged(const RoomNode& changed) {
    for (const auto& node : nodes_)
        if (data_.IsNodeOwned(node->Id()) && std::ranges::count(node->Config().PartShowAlongWithItems,
                                                                changed.Id(), &PartAlongWithItem::along_node))
            node->CheckPartAlongWith();
}

void Room::CheckNodePartAlong() {
    for (const auto& node : nodes_)
        if (data_.IsNodeOwned(node->Id())) node->CheckPartAlongWith();
}

void Room::CheckTriggeredSubPart() {
    for (const auto& node : nodes_)
        if (data_.IsNodeOwned(node->Id())) node->CheckTriggeredSubPart();
}

// ---- Progress ----

int Room::GetMainNodesCount() const {
    return int(std::ranges::count_if(data_.GetAllNode(), &TableRoom_Node::IsMainNode));
}

float Room::GetMainNodesFinishPercent() const {
    const int all = GetMainNodesCount();
    const auto owned = std::ranges::count_if(data_.GetAllNode(), [this](const TableRoom_Node* node) {
        return node->IsMainNode() && data_.IsNodeOwned(node->id);
    });
    // Owning 3 of 4 gives 0.75; the test for zero keeps a room without main nodes from dividing by
    // it.
    return all ? float(owned) / float(all) : 1;
}

bool Room::IsAllMainNodesFinished() const { return GetMainNodesFinishPercent() == 1; }

std::vector<Room::RoomChestState> Room::GetCurRoomChests() const {
    std::vector<RoomChestState> chests;
    for (const auto& [nodes, reward] : data_.AllRoomChests())
        chests.push_back({reward, data_.IsRewardGot(reward->id)});
    return chests;
}

std::vector<std::pair<const FurnitureShopItem*, bool>> Room::GetFurnitureShopItems() const {
    if (!data_.HasFurnitureShop()) {
        DebugUtil::LogError("Room {0} has no Furniture Shop", ResId());
        return {};
    }
    std::vector<std::pair<const FurnitureShopItem*, bool>> offers;
    for (const FurnitureShopItem& offer :
         IapDataConfigManager::Instance().GetRoomFurnitureShopItems(ResId())) {
        // Whatever is past Lock counts as obtained, so a node that is open but not bought does,
        // too.
        const bool isObtained = data_.GetNodeStatus(offer.node_id) != RoomNode::Status::Lock;
        // Inserting at the front turns the lacking ones around: A lacking, B obtained, C lacking
        // comes out as C, A, B.
        offers.insert(isObtained ? offers.end() : offers.begin(), {&offer, isObtained});
    }
    return offers;
}
