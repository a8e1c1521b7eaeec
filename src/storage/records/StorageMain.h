#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"
#include "storage/records/StorageActivity.h"
#include "storage/records/StorageAdData.h"
#include "storage/records/StorageBattlePass.h"
#include "storage/records/StorageHome.h"
#include "storage/records/StorageIAP.h"
#include "storage/records/StorageShopPack.h"

// Rewards that come by mail.
class StorageMailData : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<int> RoomRewards{this, "room_rewards", Sync::Save};  // Waiting in the mailbox.
    // Of the server's mails.
    StorageList<std::string> ClaimedMailReward{this, "claimed_mail_reward", Sync::Save};
    // Letters that the player has taken while the server's yes is still on its way, by their ids, with what
    // they bring: "201,500#101,5".
    StorageDictionary<std::string, std::string> ClaimingMails{this, "claiming_mails", Sync::Save};
    // Energy from friends that waits for the server's yes in the same way.
    StorageDictionary<std::string, std::string> ClaimingGifts{this, "claiming_gifts", Sync::Save};
};

// Which lessons the player has had.
class StorageGuide : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<int> FinishedGuideStep{this, "finished_guide_trigger", Sync::Save};
};

// Which scenes of the story the player has seen.
class StorageStory : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<int> FinishedStoryTrigger{this, "finishedStoryTrigger", Sync::Save};
    StorageList<int> FinishedStoryGroup{this, "finishedStoryGroup", Sync::Save};
};

// What analytics has been told already.
class StorageBI : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageDictionary<std::string, int> FinishedBI{this, "finishedBI", Sync::Save};  // Unused.
    // Unused.
    StorageDictionary<std::string, int> EnterRoomCountAfterFinished{this, "enterRoomCountAfterFinished",
                                                                    Sync::Save};
    // Unused.
    StorageDictionary<std::string, int> ChangeNodeCountAfterFinished{this, "changeNodeCountAfterFinished",
                                                                     Sync::Save};
    // Steps of the first days.
    StorageList<int> FunnelGameEventRecords{this, "funnel_gameevent_bi", Sync::Save};
    StorageDictionary<int, int> RoomEnterCounts{this, "room_enter_counts", Sync::Save};  // By room.
};

// Switches of the player's, and gifts that come once.
class StorageCommonData : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, ComparedSave> Id{this, "id"};                                    // Unused.
    Saved<bool, ComparedSave> NeedGuide{this, "needGuide"};                     // Unused.
    Saved<bool, ComparedSave> LikeUs{this, "likeUs"};                           // Unused.
    Saved<bool, ComparedSave> RateUs{this, "rateUs"};                           // Unused.
    Saved<bool, ComparedSave> ConnectFacebook{this, "connectFacebook"};         // Unused.
    Saved<std::string, ComparedSave> LastPopupLikeUs{this, "lastPopupLikeUs"};  // Unused.
    Saved<std::string, ComparedSave> LastPopupRateUs{this, "lastPopupRateUs"};  // Unused.
    // Unused.
    Saved<std::string, ComparedSave> LastPopupConnectFacebook{this, "lastPopupConnectFacebook"};
    Saved<bool, ComparedSave> AcceptPrivacy{this, "acceptPrivacy"};                         // Unused.
    Saved<std::string, ComparedSave> InterstialLastShowDay{this, "interstialLastShowDay"};  // Unused.
    Saved<int, ComparedSave> InterstitialTodayCounter{this, "interstitialTodayCounter"};    // Unused.
    Saved<std::string, ComparedSave> RewardLastShowDay{this, "rewardLastShowDay"};          // Unused.
    Saved<int, ComparedSave> RewardTodayCounter{this, "rewardTodayCounter"};                // Unused.
    Saved<std::string, ComparedSave> StarterPackShowTime{this, "starterPackShowTime"};      // Unused.
    Saved<int, ComparedSave> ShouldShowStarterPack{this, "shouldShowStarterPack"};          // Unused.
    Saved<bool, ComparedSave> NotifitionOn{this, "notifitionOn"};  // Reminders on the device.
    Saved<bool, ComparedSave> MusicOn{this, "musicOn"};            // Unused.
    Saved<bool, ComparedSave> SoundOn{this, "soundOn"};            // Unused.
    Saved<bool, ComparedSave> PlayCG{this, "playCG"};              // The opening film was shown.
    Saved<bool, ComparedSave> GotFacebookAward{this, "gotFacebookAward"};
    Saved<bool, ComparedSave> GotAppleAward{this, "gotAppleAward"};  // Unused.
};

// The wheel of fortune, which turns for a video.
class StorageSpin : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, ComparedSave> SpinCount{this, "spin_count"};  // In total.
    Saved<std::int64_t, Counted> LastPopupTime{this, "spin_last_popup_time"};
    Saved<int, Counted> CurRoundSpinCount{this, "cur_round_spin_count"};
    Saved<std::int64_t, Counted> LastRoundEndTime{this, "last_round_end_time"};  // When this round began.
    // How many turns bring the jackpot, and how many were made since the last one.
    Saved<int, Counted> SpinJackpotCount{this, "spin_jackpot_count"};
    Saved<int, Counted> SpinCount4Jackpot{this, "spin_count_for_jackpot"};
    // The first results are arranged.
    Saved<int, Counted> SpinFixRewardCount{this, "spin_fix_reward_count"};
    // What the last turn has won, until the player sees it: the number of the prize, or 0.
    Saved<int, ComparedSave> WaitingPrize{this, "waiting_prize"};
};

// How many tiles of one look the player has collected.
class StorageTile : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<int> TilesAlreadyGot{this, "tiles_got", Sync::Save};  // From 100001 on, up to twenty.
};

// The looks of tiles, and what else the player has collected.
class StorageInventory : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Plain> CurTileID{this, "cur_tile_id"};  // The look in use.
    StorageDictionary<int, StorageTile> TileGroupInBag{this, "tilegroup_in_bag", Sync::Save};  // By look.
    // Places in rooms that were won; only the key counts.
    StorageDictionary<int, bool> ChestGainNodes{this, "chest_gain_nodes", Sync::Save};
    StorageList<int> ReceivedRoomLetter{this, "received_room_letter", Sync::Save};
    StorageList<int> NewTileList{this, "new_tile_list", Sync::Save};  // Not looked at yet.
    // Completed since the player looked.
    StorageList<int> FullTileList{this, "full_tile_list", Sync::Save};
    StorageList<int> TileEffectInBag{this, "tile_effect_in_bag", Sync::Save};
    // The effects in use; 0: none.
    Saved<int, CountedSave> CurTileTailEffect{this, "cur_tile_tail_effect"};
    Saved<int, CountedSave> CurTileClickEffect{this, "cur_tile_click_effect"};
    Saved<int, CountedSave> CurTileCrashEffect{this, "cur_tile_crash_effect"};
};

// The player's progress outside of the levels: home, story, shop, events.
class StorageMain : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageMailData MailData{this, "mailData"};
    StorageGuide Guide{this, "guide"};
    StorageBI Bi{this, "bi"};
    StorageIAP IAPData{this, "iap_data"};
    StorageCommonData CommonData{this, "commonData"};
    Saved<bool, ComparedSave> NotFirstPlay{this, "notFirstPlay"};  // Unused.
    StorageHome HomeData{this, "homeData"};
    StorageStory StoryData{this, "storyData"};
    // The player has bought himself free of advertising.
    Saved<bool, Compared> RemoveAd{this, "removeAd"};
    StorageSpin Spin{this, "spin"};
    StorageAdData AdData{this, "adData"};
    StorageShopPack ShopPack{this, "shopPack"};
    StorageActivity ActivityData{this, "activityData"};
    StorageInventory InventoryData{this, "inventoryData"};
    // Milliseconds since 1970, UTC.
    Saved<std::int64_t, Plain> LocalFirstRunTimeStamp{this, "local_first_run_timestamp"};
    // Last popups: 1 daily bonus, 2 piggy bank.
    StorageDictionary<int, std::int64_t> DailyLoginTime{this, "daily_login_time", Sync::Save};
    // Today's first visit home.
    Saved<std::int64_t, Plain> FirstLoginTimePerDay{this, "first_login_time_per_day"};
    // When the player was last asked whether he may be followed.
    Saved<std::int64_t, Counted> LastIDFAPopupTime{this, "last_idfa_popup_time"};
    Saved<bool, Counted> HasTakenIDFAFirstReward{this, "has_taken_idfa_first_reward"};
    Saved<int, Counted> LastPauseIDFAState{this, "last_pause_idfa_state", -1};  // Unused.
    Saved<int, Counted> UseOldHomeData{this, "use_old_home_data"};  // 1: the old rooms, 2: the new ones.
    // The player wants no more news on this day.
    Saved<std::int64_t, Counted> LastRecordAnnouncementPopTime{this, "last_record_announcement_pop_time"};
    StorageBattlePass BattlePassData{this, "battle_pass_data"};
    StorageList<std::string> GivenCoupons{this, "given_coupons", Sync::Save};  // Each comes once.
    StorageList<std::string> RunOnce{this, "run_once", Sync::Save};  // The marks of StorageManager::RunOnce.
};
