#pragma once

#include "storage/StorageDictionary.h"
#include "storage/records/StorageAmount.h"

using StorageTovelCoin = StorageAmount;
using StorageTovelDiamond = StorageAmount;

// The player's wallet. Times are since 1970, UTC.
class StorageTovel : public StorageBase {
public:
    using StorageBase::StorageBase;
    // Resources without a place of their own, by their number.
    StorageDictionary<std::string, int> BoostsData{this, "boostsData", Sync::Save};
    StorageDictionary<std::string, int> BoostsFromIAPData{this, "boostsFromIAPData"};
    Saved<int, ComparedSave> Energy{this, "energy"};
    Saved<std::int64_t, Compared> LastAddEnergyTime{this, "lastAddEnergyTime"};  // Milliseconds.
    Saved<std::int64_t, Compared> UnlimitEnergyEndUTCTimeInSeconds{this, "unlimitEnergyEndUTCTimeInSeconds"};
    Saved<int, ComparedSave> Diamond{this, "diamond"};  // Of old saves; see MergedDiamond.
    StorageDictionary<std::string, StorageTovelCoin> Coin{this, "coin", Sync::Save};
    StorageTovelDiamond TovelingDiamond{this, "tovelingDiamond"};
    Saved<bool, ComparedSave> MergedDiamond{this, "mergedDiamond"};
};
