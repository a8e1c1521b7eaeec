#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"

// How often today the player took one of the offers to watch a video, and when he did last.
class StorageAdPlayRecord : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, CountedSave> PlayCount{this, "play_count"};
    Saved<std::int64_t, CountedSave> LastPlayTime{this, "last_play_time"};
};

// A piggy bank that has given way to another day's. It comes back with its own: the clock may be wrong now.
class StoragePiggyBank : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::int64_t, Plain> CurPiggyBankOpenTime{this, "open_time"};
    Saved<int, Plain> CurPiggyBankIndex{this, "index"};
    Saved<int, Plain> CurPiggyID{this, "id"};
    Saved<int, Plain> CurPiggyDiamond{this, "diamond"};
    Saved<int, Plain> CurPiggyAdCount{this, "ad_count"};
};

// What advertising knows of the player, and how far he is with everything that he can win by videos: a shop,
// a market, the piggy bank. An RV is a video with a reward. A day of advertising begins at three in the
// morning.
class StorageAdData : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, CountedSave> UserGroup{this, "user_group"};  // The kind of customer; 101 at first.
    // By placement.
    StorageDictionary<std::string, StorageAdPlayRecord> AdPlayRecords{this, "ad_play_records", Sync::Save};
    Saved<std::int64_t, Plain> LoginTime{this, "login_time"};  // The first one today.
    // When a level last offered the player help.
    Saved<std::int64_t, Plain> LastRemovePropTimeStamp{this, "last_remove_prop_timestamp"};
    Saved<int, CountedSave> CurRVShopListID{this, "cur_rv_shop_list_id"};
    Saved<int, CountedSave> CurRVShopListIndex{this, "cur_rv_shop_list_index"};
    Saved<std::int64_t, CountedSave> RVShopListOpenTime{this, "rv_shop_list_open_time"};
    // Places in the list.
    StorageList<int> CurRVShopListGotRecord{this, "cur_rv_shop_list_got_record", Sync::Save};
    Saved<std::int64_t, CountedSave> LastRVShopPopupTime{this, "last_rv_shop_popup_time"};
    Saved<int, CountedSave> PlatformGroup{this, "platform_group"};
    Saved<double, Plain> CostAmount{this, "cost_amount"};               // Unused.
    Saved<std::string, Plain> CostType{this, "cost_type", ""};          // Unused.
    Saved<std::string, Plain> CostCurrency{this, "cost_currency", ""};  // Unused.
    Saved<std::int64_t, Plain> CurPiggyBankOpenTime{this, "cur_piggy_open_time"};
    Saved<int, Plain> CurPiggyBankIndex{this, "cur_piggy_index", -1};  // -1: none.
    Saved<int, CountedSave> CurPiggyID{this, "cur_piggy_id"};
    Saved<int, CountedSave> CurPiggyDiamond{this, "cur_piggy_diamond"};
    Saved<int, CountedSave> CurPiggyAdCount{this, "cur_piggy_ad_count"};
    // Levels until the next offer.
    Saved<int, CountedSave> LevelWinRVCDRound{this, "level_win_rv_cd_round"};
    Saved<std::int64_t, Plain> PiggyBackHomeTime{this, "piggy_back_home_time"};
    Saved<std::int64_t, Plain> PiggyInGamePopupTime{this, "piggy_ingame_popup_time"};
    Saved<int, CountedSave> PlayedInterstitalToday{this, "played_interstital_today"};
    Saved<std::int64_t, CountedSave> InterstitalDayTimestamp{this, "interstital_day_timestamp"};
    // Milliseconds since 1970, UTC.
    Saved<std::int64_t, CountedSave> NoADEndTime{this, "no_ad_end_time"};
    Saved<std::int64_t, CountedSave> RVMarketActivateTime{this, "rvmarket_activate_time"};
    // By place in the market, from 0 to 5, like the next two.
    StorageDictionary<int, int> RVMarketPosIndex{this, "rvmarket_pos_index", Sync::Save};
    StorageDictionary<int, int> RVMarketClaimData{this, "rvmarket_claim_data", Sync::Save};
    StorageDictionary<int, int> RVMarketAdCount{this, "rvmarket_ad_count", Sync::Save};
    Saved<std::int64_t, CountedSave> LastRVMarketPopupTime{this, "last_rv_market_popup_time"};
    // The server has set the user group.
    Saved<bool, Counted> IsForceServerSubUserType{this, "is_force_server_sub_user_type"};
    Saved<int, Counted> MasterCardRVWatchCount{this, "mastercard_rv_watch_count"};
    Saved<std::int64_t, CountedSave> LastInterstitalTime{this, "last_interstital_time"};
    StoragePiggyBank ReplacedPiggyBank{this, "replaced_piggy_bank"};
};
