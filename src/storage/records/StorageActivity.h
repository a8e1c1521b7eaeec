#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// The last time that the player came to an event. Once he has finished it, it stays closed until the schedule
// names another date.
class StorageActivityOpenData : public StorageBase {
public:
    using StorageBase::StorageBase;
    // Both dates as the schedule writes them.
    Saved<std::string, Plain> OpenDate{this, "open_date", ""};
    Saved<bool, Plain> IsFinished{this, "is_finished"};
    Saved<std::string, Plain> EndDate{this, "end_date", ""};
};

// Thanksgiving: a slot machine from which the player wins the furniture of a room, with coins for won levels.
// As in the other seasons a window offers two gifts: one in its middle for money, one on its right for
// videos.
class StorageActivityThanksGiving : public StorageBase {
public:
    using StorageBase::StorageBase;
    // By place in the room. 1: won, 2: won again, for another reward.
    StorageDictionary<int, int> RoomNodesHitCounts{this, "room_nodes_hit_counts", Sync::Save};
    Saved<std::int64_t, Plain> LastSlotTime{this, "last_slot_time"};
    Saved<int, Plain> CurDaySlotCount{this, "cur_day_slot_count"};
    Saved<int, Plain> SlotAccCount{this, "slot_acc_count"};  // Turns since the last win.
    Saved<std::int64_t, Plain> LastBuyCenterGift{this, "last_buy_center_gift"};
    Saved<int, Plain> CurDayBuyCenterGiftCount{this, "cur_day_buy_center_gift_count"};
    Saved<std::int64_t, Plain> LastWatchRightGift{this, "last_watch_right_gift"};
    Saved<int, Plain> CurDayWatchCount{this, "cur_day_watch_count"};
    Saved<int, Plain> PassThroughCount{this, "pass_through_count"};  // Wins towards the next coin.
    Saved<std::int64_t, Plain> LastBeginLevelCoinTime{this, "last_begin_level_coin_time"};
    Saved<bool, Plain> HasEnteredRoom{this, "has_entered_room"};
};

// How far the player is in the levels of one stop on the Christmas way.
class StorageChristmasNodeProgress : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Plain> UsingSimpleGroup{this, "using_simple_group"};
    Saved<int, Plain> PassedLevelNum{this, "passed_level_num"};
};

// Christmas: a way through a room, with levels at every stop.
class StorageActivityChristmas2021 : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Plain> HasEnteredRoom{this, "has_entered_room"};
    // By stop.
    StorageDictionary<int, StorageChristmasNodeProgress> NodeProgress{this, "node_progress", Sync::Save};
    Saved<std::int64_t, Plain> LastBuyCenterGift{this, "last_buy_center_gift"};
    Saved<int, Plain> CurDayBuyCenterGiftCount{this, "cur_day_buy_center_gift_count"};
    Saved<std::int64_t, Plain> LastWatchRightGift{this, "last_watch_right_gift"};
    Saved<int, Plain> CurDayWatchCount{this, "cur_day_watch_count"};
    Saved<std::int64_t, Plain> LastPopupEnterTime{this, "last_popup_enter_time"};  // Unused.
    Saved<bool, CountedSave> HasFixedBI{this, "has_fixed_bi"};  // The player's places were counted once more.
    Saved<bool, Plain> HasShowedHelp{this, "has_showed_help"};
};

// Valentine's Day: a room of its own, and videos that double its rewards.
class StorageActivityValentine2022 : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Plain> HasEnteredRoom{this, "has_entered_room"};
    Saved<std::int64_t, Plain> LastBuyCenterGift{this, "last_buy_center_gift"};
    Saved<int, Plain> CurDayBuyCenterGiftCount{this, "cur_day_buy_center_gift_count"};
    Saved<std::int64_t, Plain> LastWatchRightGift{this, "last_watch_right_gift"};
    Saved<int, Plain> CurDayWatchCount{this, "cur_day_watch_count"};
    Saved<std::int64_t, Plain> DoubleRewardAdBeginTime{this, "double_reward_ad_begin_time"};
    Saved<int, Plain> DoubleRewardADCount{this, "double_reward_ad_count"};
    Saved<std::int64_t, Plain> LastPopupEnterTime{this, "last_popup_enter_time"};
};

// Easter: won levels bring eggs, a few each day, with something in them.
class StorageActivityEaster2022 : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Plain> FirstEggSent{this, "first_egg_sent"};
    Saved<int, Plain> CurDayEggCount{this, "cur_day_egg_count"};
    Saved<std::int64_t, Plain> DailyEggResetTime{this, "daily_egg_reset_time"};  // The next midnight.
    // By what was in the egg.
    StorageDictionary<int, int> GainedBonusFromEgg{this, "gained_bonus_from_egg", Sync::Save};
    Saved<std::int64_t, Plain> LastBuyCenterGift{this, "last_buy_center_gift"};
    Saved<int, Plain> CurDayBuyCenterGiftCount{this, "cur_day_buy_center_gift_count"};
    Saved<std::int64_t, Plain> LastWatchRightGift{this, "last_watch_right_gift"};
    Saved<int, Plain> CurDayWatchCount{this, "cur_day_watch_count"};
};

// Summer on the beach: now and then a group of levels, and a reward for three wins in a row.
class StorageActivitySummerBeach : public StorageBase {
public:
    using StorageBase::StorageBase;
    // Wins in the group; -1: none runs.
    Saved<int, Plain> SummerBeachCurGroupIndex{this, "summerbeach_cur_group_index", -1};
    Saved<int, Plain> SummerBeachPassedGroupCount{this, "summerbeach_passed_group_count"};
    // Other wins since the last group.
    Saved<int, Plain> SummerBeachNormalLevelPassCount{this, "summerbeach_normal_level_pass_count"};
    StorageList<bool> GroupRetRecord{this, "group_ret_record", Sync::Save};  // Claimed or lost.
};

// What has given way to another opening of the same event. It comes back with its own date.
class StorageReplacedOpening : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageActivityOpenData Opening{this, "opening"};
    StorageActivitySummerBeach SummerBeach{this, "summer_beach"};
};

// What the player did in the events that come and go. The maps go by ActivityType.
class StorageActivity : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageDictionary<int, StorageActivityOpenData> ActivityOpenStates{this, "activity_open_states",
                                                                       Sync::Save};
    StorageDictionary<int, std::int64_t> ActivityLastShowTime{this, "activity_last_show_time", Sync::Save};
    StorageActivityThanksGiving ThanksGiving2021{this, "thanks_giving2021"};
    StorageActivityChristmas2021 Christmas2021{this, "christmas_2021"};
    StorageActivityValentine2022 Valentine2022{this, "valentine_2022"};
    StorageActivityEaster2022 Easter2022{this, "easter_2022"};
    StorageActivitySummerBeach SummerBeach{this, "summer_beach"};
    StorageList<StorageReplacedOpening> Replaced{this, "replaced_openings", Sync::Save};
};
