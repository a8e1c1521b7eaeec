#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// One piece of furniture to choose for a place.
class StorageItem : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::string, Compared> Id{this, "id"};
    Saved<int, ComparedSave> Status{this, "status"};  // 2: bought.
    Saved<bool, ComparedSave> Locked{this, "locked"};
    Saved<bool, ComparedSave> NewStatus{this, "newStatus"};  // Not seen yet.
};

// One place in a room that can be furnished.
class StorageNode : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::int64_t, Compared> Id{this, "id"};
    Saved<int, ComparedSave> Status{this, "status"};  // 1: can be bought, 2: bought.
    // What stands there; empty: nothing.
    Saved<std::string, ComparedSave> SelectedItemId{this, "selectedItemId"};
    StorageList<StorageItem> Items{this, "items", Sync::Save};  // As far as the player has looked at them.
};

// One room of the home, from the day on which it opened to the player.
class StorageRoom : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Compared> Id{this, "id"};
    Saved<bool, ComparedSave> Unlocked{this, "unlocked"};
    Saved<bool, Compared> AllInstalled{this, "allInstalled"};  // Fully furnished.
    StorageDictionary<std::int64_t, StorageNode> Nodes{this, "nodes", Sync::Save};
    StorageList<int> RoomRewards{this, "room_rewards", Sync::Save};     // Earned chests.
    StorageList<int> NodeInstallOrder{this, "node_order", Sync::Save};  // In the order of buying.
    Saved<int, Counted> RoomResID{this, "room_res_id"};                 // Which files the room is built from.
};

// The player's rooms and his furniture.
class StorageHome : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Compared> CurrentChapter{this, "currentChapter"};
    Saved<int, Compared> CurrentRoom{this, "currentRoom"};  // The furthest one.
    StorageDictionary<int, StorageRoom> Rooms{this, "rooms"};
    StorageList<std::string> GainedNodeItems{this, "node_items", Sync::Save};  // Furniture that was won.
    StorageDictionary<std::string, int> NodeItemRoom{this, "node_item_room"};  // Its room.
    StorageList<std::string> NewItems{this, "new_items", Sync::Save};  // What of it hasn't been seen yet.
    StorageList<int> NewRoomList{this, "new_room_list", Sync::Save};   // Rooms with something new.
    // Videos watched towards a place.
    StorageDictionary<int, int> NodeADCounts{this, "node_ad_counts", Sync::Save};
    StorageList<int> ActivityRoomList{this, "activity_room_list", Sync::Save};  // Rooms of events.
    // When its furniture shop was last open, by RoomResID.
    StorageDictionary<int, std::int64_t> RoomFurnitureShopPopupTime{this, "room_furniture_shop_popup_time",
                                                                    Sync::Save};
};
