#pragma once

#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// The player's rooms and his furniture.
class StorageHome : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<std::string> GainedNodeItems{this, "node_items", Sync::Save};  // Furniture that he won.
    StorageDictionary<std::string, int> NodeItemRoom{this, "node_item_room"};  // Where it stands.
    StorageList<std::string> NewItems{this, "new_items", Sync::Save};  // What of it he hasn't seen yet.
    StorageList<int> NewRoomList{this, "new_room_list", Sync::Save};
};
