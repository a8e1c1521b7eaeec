#pragma once

#include <cstdint>

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// How far the player is on the way of one battle pass, and which of its rewards he has taken.
class StorageOneBattlePass : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Plain> ID{this, "id"};
    Saved<int, CountedSave> Exp{this, "exp"};
    StorageList<int> ClaimedFreeLevels{this, "claimed_free_levels", Sync::Save};
    StorageList<int> ClaimedPaidLevels{this, "claimed_paid_levels", Sync::Save};
    Saved<bool, CountedSave> IsPaid{this, "is_paid"};
    Saved<int, CountedSave> AccCoin{this, "acc_coin"};  // Spent, and too few yet for a point.
    Saved<int, Plain> UnclaimedFinalReward{this, "unclaimed_final_reward"};
    Saved<std::int64_t, CountedSave> StartDate{this, "start_date"};  // When its season began, by GetCurTime.
};

// The battle passes: the one that runs, and all before it.
class StorageBattlePass : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageDictionary<int, StorageOneBattlePass> BattlePassData{this, "battle_pass_data", Sync::Save};
    Saved<int, CountedSave> CurBattlePassID{this, "cur_battle_pass_id"};  // 0: none runs.
    Saved<int, CountedSave> LastBattlePassID{this, "last_battle_pass_id"};
    Saved<std::int64_t, Plain> LastPopupTime{this, "last_popup_time"};
    // What has given way to the same season of another year. Each comes back with its own.
    // The keys mean nothing.
    StorageDictionary<int, StorageOneBattlePass> Replaced{this, "replaced_battle_passes", Sync::Save};
};
