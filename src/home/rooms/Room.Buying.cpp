#include "home/rooms/Room.h"

#include "core/events/EventDispatcher.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomEvents.h"
#include "home/rooms/RoomManager.h"
#include "network/MirelBI.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageHome.h"
#include "storage/resources/UserData.h"
#include "util/DebugUtil.h"

bool Room::PayAndBuyNode(std::int64_t nodeId, BiEventRovanti::ItemChangeReason reason, Callback<> cleaned) {
    const TableRoom_Node* row = Row(nodeId);
    if (!row || !CanBuyNode(nodeId)) return false;
    const ItemPrice cost = row->GetCost();
    if (cost.type == ItemPriceType::Ad) return false;  // Videos are watched, not taken from the purse.
    if (!UserData::Instance().Pay(cost.ToResource(), cost.cost, reason)) return false;
    BuyNode(nodeId, std::move(cleaned));
    return true;
}

void Room::BuyNode(std::int64_t nodeId, Callback<> cleaned) {
    const TableRoom_Node* row = Row(nodeId);
    if (!row) return DebugUtil::LogError("Node not found:{0}", nodeId);
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUY_ROOM_NODE, std::to_string(ResId()),
                           std::to_string(nodeId));
    StorageManager::Instance().NotePlay();
    data_.BuyNode(nodeId);
    ReceiveItems(*row);
    for (const int hidden : row->hideNode)
        if (RoomNode* node = FindNode(hidden)) node->ClearGraphic();
    if (const auto letters = data_.Check4NodeReward(); !letters.empty())
        MailModel::Instance().SendRoomNodeRewardMail(letters);
    EventDispatcher::Instance().DispatchEvent(BuyDecoItemEvent());
    RoomManager::Instance().UnlockRoomAfter(*this);
    GiveAlong(*row);
    PlayOthers(*row);
    // Last, since whoever waits for it may go on within this call.
    if (RoomNode* node = FindNode(nodeId); node && node->IsCleanNode()) node->CleanNode(std::move(cleaned));
}

// All pieces are the player's now, and the one that the room names stands there first.
void Room::ReceiveItems(const TableRoom_Node& node) {
    const auto choices = data_.Choices(node);
    for (const std::string& item : choices) BuyItem(node.id, item);
    const auto first = std::size_t(data_.RoomConfig().defaultSelection);
    if (!node.autoInstallItem.empty())
        SetSelectedItem(node.id, node.autoInstallItem);
    else if (!choices.empty())
        SetSelectedItem(node.id, choices[first < choices.size() ? first : 0]);
}

void Room::BuyItem(std::int64_t nodeId, const std::string& itemId) {
    if (data_.GetItemStatus(nodeId, itemId) != RoomItem::Status::UnBuy)
        return DebugUtil::Log("已购买家具,不重复解锁, bought already");
    SetSelectedItem(nodeId, itemId);
    data_.GetItemStorage(nodeId, itemId)->Status = int(RoomItem::Status::Received);
}

// Nodes may name each other here; what the player has is not given again, which would also reset his choice.
void Room::GiveAlong(const TableRoom_Node& bought) {
    if (bought.AdditionalGiveNodes.empty()) return;
    for (const int id : bought.AdditionalGiveNodes) {
        if (data_.IsNodeOwned(id)) continue;
        BuyNode(id, {});
        RoomNode* node = FindNode(id);
        if (!node || node->IsCleanNode()) continue;
        node->SetItem(data_.GetNodeSelectedItemId(id), true);
        if (!node->Config().autoInstallItem.empty())
            node->TryAppear({});
        else if (RoomItem* item = node->CurrentItem())
            item->OnChangeDifferentItem({});
    }
    UpdateShow4HostLayer();
}

// Whoever has furnished a place before something came along with it gets that, too. He hasn't played for it,
// so it doesn't count as such.
void Room::GiveMissing() {
    std::vector<const TableRoom_Node*> owned;
    for (const TableRoom_Node* node : data_.GetAllNode())
        if (data_.IsNodeOwned(node->id)) owned.push_back(node);
    for (std::size_t i = 0; i < owned.size(); ++i)
        for (const int id : owned[i]->AdditionalGiveNodes) {
            const TableRoom_Node* along = data_.IsNodeOwned(id) ? nullptr : Row(id);
            if (!along) continue;
            data_.BuyNode(id);
            ReceiveItems(*along);
            owned.push_back(along);
        }
}

void Room::PlayOthers(const TableRoom_Node& bought) {
    for (const auto& [id, state] : bought.PlayOtherNodeAnimOnBought) {
        const RoomNode* node = FindNode(id);
        if (!data_.IsNodeOwned(id))
            DebugUtil::LogError("Not Own {0} when {1} try play its {2}", id, bought.id, state);
        else if (node && node->CurrentItem())
            node->CurrentItem()->TryPlayAni(state);
    }
}
