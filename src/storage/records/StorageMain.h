#pragma once

#include "storage/Saved.h"
#include "storage/records/StorageHome.h"

// The looks of tiles, and what else the player has collected.
class StorageInventory : public StorageBase {
public:
    using StorageBase::StorageBase;
    // Places in rooms that he won in a chest; only the key counts.
    StorageDictionary<int, bool> ChestGainNodes{this, "chest_gain_nodes", Sync::Save};
};

// What analytics has been told already.
class StorageBI : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<int> FunnelGameEventRecords{this, "funnel_gameevent_bi", Sync::Save};
};

// The player's progress outside of the levels: home, story, shop, events.
class StorageMain : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageBI Bi{this, "bi"};
    StorageHome HomeData{this, "homeData"};
    Saved<bool, Compared> RemoveAd{this, "removeAd"};
    StorageInventory InventoryData{this, "inventoryData"};
    Saved<std::int64_t, Plain> LocalFirstRunTimeStamp{this, "local_first_run_timestamp"};
};
