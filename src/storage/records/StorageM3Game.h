#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// How far the player is in the levels.
class StorageM3Game : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Plain> PlayedLevelCount{this, "played_level_count"};
    StorageList<int> GainedDecoChest{this, "gained_deco_chest", Sync::Save};
    StorageDictionary<int, int> Bag{this, "bag", Sync::Save};  // Props, by their resource.
};
