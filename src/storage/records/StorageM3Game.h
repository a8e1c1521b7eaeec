#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// One day of the level train: its levels, and which of them the player has won.
class StorageOneDayTrains : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Counted> HasFinished{this, "has_finished"};
    Saved<int, Counted> DayIndex{this, "day_index"};
    Saved<int, Counted> DiamondRefreshCount{this, "diamond_refresh_count"};
    Saved<int, Counted> AdRefreshCount{this, "ad_refresh_count"};
    StorageList<int> Levels{this, "levels", Sync::Save};
    // 1: won, 2: rewarded as well.
    StorageDictionary<int, int> LevelStates{this, "level_states", Sync::Save};
    Saved<bool, CountedSave> UnLocked{this, "unlocked"};  // A missed day, opened by a video.
};

// How far the player is in the levels, and what helps him there. Beside the main way run a level rush and the
// level train, which brings new levels on each of fourteen days.
class StorageM3Game : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<std::string> StackedLevel{this, "stacked_level", Sync::Save};  // Unused.
    Saved<int, Plain> PlayedLevelCount{this, "played_level_count"};            // Levels won, up to a limit.
    Saved<int, Counted> MainLevelCount{this, "main_level_count"};              // Of the main way.
    Saved<int, Plain> LastPlayedLevel{this, "last_played_level"};
    Saved<int, Plain> LastLevelRet{this, "last_level_ret"};  // 1: won; -1 and below: lost so many times.
    // The last ten: "10001#1".
    StorageList<std::string> SavedLevelRets{this, "saved_level_rets", Sync::Save};
    Saved<int, CountedSave> MaxLevelGroupIndex{this, "max_level_group_index"};  // Wins beyond the limit.
    StorageList<int> GainedDecoChest{this, "gained_deco_chest", Sync::Save};
    StorageDictionary<int, int> Bag{this, "bag", Sync::Save};  // Props, by their resource.
    // 0: unlocked and not shown yet, 1: shown.
    StorageDictionary<int, int> BoostUnlockState{this, "boost_item_unlock_state", Sync::Save};
    Saved<bool, Plain> FirstFailed{this, "first_failed"};
    StorageDictionary<int, int> LevelPlayCount{this, "level_play_count", Sync::Save};  // By level.
    StorageList<int> PlayedLevelIDs{this, "played_level_ids", Sync::Save};             // Every win.
    // The next place in each group.
    StorageDictionary<int, int> LevelGroupIndex{this, "level_group_index", Sync::Save};
    // The group beside the main way that the player is sent to, or 0, and the wins until he is back.
    Saved<int, CountedSave> JumpInLevelGroup{this, "jump_in_level_group"};
    Saved<int, CountedSave> LeftLevelCount4Jump{this, "left_level_count_for_jump"};
    Saved<bool, Plain> UseJumpGroup{this, "use_jump_group"};
    // Why the player was sent there.
    Saved<int, Plain> JumpCond4CurLevelGroup{this, "jump_cond_for_cur_level_group"};
    Saved<std::int64_t, CountedSave> TapPlayTime{this, "tap_play_time_stamp"};
    Saved<int, CountedSave> IngameSkinID{this, "ingame_skin_id"};
    Saved<int, CountedSave> BalloonGotNumber{this, "balloon_got_number"};  // Today.
    Saved<std::int64_t, CountedSave> BalloonLastBuyTime{this, "balloon_last_buy_time"};
    Saved<bool, CountedSave> HasMustGenBalloonType1{this, "has_must_gen_balloon_type1"};
    StorageDictionary<int, int> Phase1LevelGroupProgress{this, "phase1_level_group_progress", Sync::Save};
    Saved<int, CountedSave> CurrentLevelRushActive{this, "current_level_rush_active"};
    Saved<int, CountedSave> CurrentLevelRushProgress{this, "current_level_rush_progress"};
    Saved<int, CountedSave> LastShowLevelRushProgress{this, "last_show_level_rush_progress"};
    Saved<int, Counted> LevelTrainID{this, "level_train_id"};  // 0: none runs.
    Saved<std::int64_t, Counted> LevelTrainStartTime{this, "level_train_start_time"};
    StorageList<int> ParticipatedTrain{this, "participated_train", Sync::Save};  // Finished ones.
    // By the days that they ask for.
    StorageList<int> TakenTrainChests{this, "taken_chests", Sync::Save};
    // By day, from 0.
    StorageDictionary<int, StorageOneDayTrains> TrainDayData{this, "train_day_data", Sync::Save};
    // How often such days were given other levels; the first day is an odd one.
    Saved<int, Plain> TrainOddDayLevelGroupIndex{this, "train_odd_day_level_group_index"};
    Saved<int, Plain> TrainEvenDayLevelGroupIndex{this, "train_even_day_level_group_index"};
    Saved<int, Counted> MainStreamDifficulty{this, "main_stream_difficulty"};
    Saved<std::int64_t, Plain> LevelTrainEndTime{this,
                                                 "level_train_end_time"};  // When the last one came home.
};
