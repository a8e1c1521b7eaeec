#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"

// An offer that the player can take now.
class StorageOpeningPackGroup : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::int64_t, Plain> OpenTime{this, "open_time"};
    Saved<int, CountedSave> CurPackIndex{this, "cur_pack_index"};  // Which pack of the group.
    Saved<std::int64_t, Plain> ShowedTime{this, "show_time"};
    Saved<std::int64_t, Plain> PopupTime{this, "popup_time"};
    Saved<int, Plain> RVCount{this, "rv_count"};      // Videos watched towards the free pack.
    Saved<int, Plain> OpenLevel{this, "open_level"};  // So many levels were won when this pack came.
};

// An offer that was open before: it may come again, though not too soon nor too often.
class StorageOpenedPackGroup : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Plain> BoughtCount{this, "bought_count"};
    Saved<std::int64_t, Plain> EndTime{this, "end_time"};
    Saved<std::int64_t, Plain> LastOpenTime{this, "last_open_time"};
};

// The shop's offers for a limited time. Each is a group of packs that follow one another.
class StorageShopPack : public StorageBase {
public:
    using StorageBase::StorageBase;
    // By group.
    StorageDictionary<int, StorageOpeningPackGroup> OpeningPackGroup{this, "opening_packgroup", Sync::Save};
    StorageDictionary<int, StorageOpenedPackGroup> OpenedPackgroup{this, "opened_packgroup", Sync::Save};
};
