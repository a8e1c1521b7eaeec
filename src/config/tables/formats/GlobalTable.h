#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"

class TableCheck;
struct Limits;

// The constants that the whole game is tuned with.
struct GlobalDataJson {
    // Tiles, in units a second: on their way to a seat, and along the row.
    float MoveSpeed = 0, AlignSpeed = 0;
    // For so many milliseconds after a prop the next one is refused.
    int ItemCDTime = 0;
    int ShuffleCount = 0;
    // A touched tile grows to this size in these seconds.
    float ItemScaleTo = 1, ItemScaleDuration = 0;
    // Three alike: squeeze, spring back, shrink away.
    float HideScaleTo = 1, HideScaleDuration = 0, HideScaleToOneTime = 0, HideScaleToZeroTime = 0;
    int InitSkinThemeId = 0, InitSkinSceneId = 0;
    // The layers of a new board, one after the other.
    float LayerAppearDuration = 0, LayerAppearDelay = 0;

    // Levels cost energy. It comes back by so much after so many seconds, up to the most that a player can
    // have; diamonds buy all of it at once. Until the table is read it doesn't come back.
    int MaxUserEnergy = 5, EnergyRefillTime = 0, EnergyRefillAmount = 0, EnergyGemPrice = 0;

    // From how many won levels on the game offers these.
    int RateUSLevelId = 0, AnouncementUnlockLevel = 0, LikeUsUnlockLevel = 0;
    // Friends: gifts a day that can be taken, and diamonds for inviting them.
    int FBFriendEnergyDailyClaimLimitation = 0, InviteRewardDiamond = 0, InviteRewardLevel = 0;
    int SeverActivityDataFetchCD = 0;                   // Seconds for which a table of the events stays good.
    std::string TaskRefreshTime;                        // When the daily tasks are new, as "05:00:00".
    int LikeUsNotShowTime = 0, LikeUsBonusDiamond = 0;  // Minutes before a newcomer is asked again; thanks.

    int InitCoin = 0, InitDiamond = 0;  // What a new player has.

    // Pages outside the game. What leads to one without an address stays hidden.
    WebAddress facebook_url_ios, facebook_url, gpstore_url, appstore_url, youtube_url, privacy_ios,
        privacy_android;
    std::string facebook_page_id;
    // When the device reminds the player of the game: the time of day, and the days, as "1,3,7".
    std::string notification_time, notification_days;
    // For linking an account: "101,10;201,500".
    std::string link_fb_reward, link_apple_reward;

    int ReviveCost = 0;  // Diamonds for each new chance in a level.
    int Level_Coin = 0;  // For winning one.
    int Tile_To_Gem = 0;
    int Max_Level_Limit = 0;  // After so many levels this group comes again and again.
    PackNumber<"group of levels"> Loop_Level_Group;
    // Props are offered in a level after so many won ones, and after so many seconds.
    int Prop_Remove_Triger_Start = 0, Prop_Remove_Triger_CD = 0;
    int Download_Room_Level = 0;  // From here on rooms come by themselves.
    float InGameHint1Time = 0;    // Idle seconds until a level gives a hint.

    // Old tables have these as well. Nobody asks for them.
    int RateUsUnlockLevel = 0, DailyBonusUnlockLevel = 0, DailyTaskUnlockLevel = 0;
    int ActivityBundleUnlockLevel = 0, ActivityBundleCD = 0, FailBundleCD = 0;
    float InGameHint2Time = 0;

    FIELDS(GlobalDataJson, MoveSpeed, AlignSpeed, ItemCDTime, ShuffleCount, ItemScaleTo, ItemScaleDuration,
           HideScaleTo, HideScaleDuration, HideScaleToOneTime, HideScaleToZeroTime, InitSkinThemeId,
           InitSkinSceneId, LayerAppearDuration, LayerAppearDelay, MaxUserEnergy, EnergyRefillTime,
           EnergyRefillAmount, EnergyGemPrice, RateUSLevelId, RateUsUnlockLevel, DailyBonusUnlockLevel,
           AnouncementUnlockLevel, DailyTaskUnlockLevel, ActivityBundleUnlockLevel, LikeUsUnlockLevel,
           FBFriendEnergyDailyClaimLimitation, InviteRewardDiamond, InviteRewardLevel,
           SeverActivityDataFetchCD, TaskRefreshTime, ActivityBundleCD, FailBundleCD, LikeUsNotShowTime,
           LikeUsBonusDiamond, InitCoin, InitDiamond, facebook_url_ios, facebook_url, facebook_page_id,
           gpstore_url, appstore_url, youtube_url, privacy_ios, privacy_android, notification_time,
           notification_days, link_fb_reward, link_apple_reward, ReviveCost, Level_Coin, Tile_To_Gem,
           Max_Level_Limit, Loop_Level_Group, Prop_Remove_Triger_Start, Prop_Remove_Triger_CD,
           Download_Room_Level, InGameHint1Time, InGameHint2Time)

    static const std::vector<Limits>& SensibleValues();
    // How long three alike take to vanish.
    float HideTime() const { return HideScaleDuration + HideScaleToOneTime + HideScaleToZeroTime; }
};

// Something that a player can have: coins, energy, a prop.
struct ResourceDataJson {
    int id = 0;
    std::string name;
    PackName<"sprite"> image;  // Its icon: "UICommonAtlas#icon_coin".
    std::string descCn;
    FIELDS(ResourceDataJson, id, name, image, descCn)
};

// A prop of the levels.
struct BoostDataJson {
    int id = 0;  // The number of its resource.
    std::string name;
    int resourceID = 0;
    int initAmount = 0;   // How many a new player has.
    int unlockLevel = 0;  // The level in which it can first be used.
    int costType = 0;
    int costAmount = 0;  // Diamonds for each one,
    int buyCount = 0;    // when so many are bought together.
    std::string desc;
    FIELDS(BoostDataJson, id, name, resourceID, initAmount, unlockLevel, costType, costAmount, buyCount, desc)
};

// A gift of the days in a row.
struct DailyBonusConfig {
    int id = 0, type = 0, arg1 = 0, reward = 0;
    std::string image;
    FIELDS(DailyBonusConfig, id, type, arg1, reward, image)
};

// A notice that the device shows while the game is in the background.
struct NotificationConfig {
    int id = 0;
    int type = 0;  // 1: after `timeInSecond`; 2: when energy will be full.
    TextKey text;
    int timeInSecond = 0;
    FIELDS(NotificationConfig, id, type, text, timeInSecond)
};

// "Configs/Home/globaldata"
struct GlobalTable {
    std::vector<GlobalDataJson> global;  // One row.
    std::optional<std::vector<ResourceDataJson>> resource;
    std::optional<std::vector<BoostDataJson>> boosts;
    std::vector<DailyBonusConfig> dailybonus;
    std::vector<NotificationConfig> pushnotification;
    FIELDS(GlobalTable, global, resource, boosts, dailybonus, pushnotification)

    void Check(TableCheck& check);
};
