#pragma once

#include "storage/Saved.h"
#include "storage/StorageDictionary.h"

// Through which advertisement the player came.
class StorageMarketing : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::string, Compared> Tracker{this, "tracker", ""};
    Saved<std::string, Compared> Network{this, "network", ""};
    Saved<std::string, Compared> Campaign{this, "campaign", ""};
    Saved<std::string, Compared> AdGroup{this, "adGroup", ""};
    Saved<std::string, Compared> Creative{this, "creative", ""};
    Saved<std::string, Compared> ClickLabel{this, "clickLabel", ""};
};

// The version of one of the server's configuration modules that this player keeps.
class StorageConfigHub : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::string, Compared> Module{this, "module", ""};
    Saved<int, Compared> VersionIOS{this, "versionIOS"};
    Saved<int, Compared> VersionAndroid{this, "versionAndroid"};
    Saved<int, Compared> UserGroup{this, "userGroup"};
    Saved<std::int64_t, Compared> CreateTime{this, "createTime"};
    Saved<std::int64_t, Compared> Duration{this, "duration"};
};

// On how many days the player was here, counted in UTC.
class StorageActiveData : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::uint64_t, Compared> LastActiveTime{this, "lastActiveTime"};  // Seconds since 1970.
    Saved<std::uint32_t, Compared> TotalActiveDays{this, "totalActiveDays"};
    Saved<std::uint32_t, Compared> ContinuousActiveDays{this, "continuousActiveDays"};
    Saved<std::uint64_t, Compared> ActiveRevenueUSDCents{this, "activeRevenueUSDCents"};
};

// Who the player is to the servers, and which device he plays on. Times are milliseconds since 1970, UTC.
class StorageCommon : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::uint64_t, ComparedSave> PlayerId{this, "playerId"};  // 0 before the first login.
    Saved<std::string, ComparedSave> DeviceId{this, "deviceId", ""};
    Saved<std::string, ComparedSave> Email{this, "email", ""};
    Saved<std::string, ComparedSave> FacebookId{this, "facebookId", ""};
    Saved<std::string, Compared> FacebookName{this, "facebookName", ""};
    Saved<std::string, Compared> FacebookEmail{this, "facebookEmail", ""};
    Saved<std::string, Compared> Name{this, "name", ""};
    Saved<std::uint32_t, ComparedSave> RevenueCount{this, "revenueCount"};
    Saved<std::uint64_t, ComparedSave> RevenueUSDCents{this, "revenueUSDCents"};
    Saved<std::uint64_t, ComparedSave> LastRevenueTime{this, "lastRevenueTime"};
    Saved<std::uint64_t, Compared> InstalledAt{this, "installedAt"};
    Saved<std::uint64_t, Compared> UpdatedAt{this, "updatedAt"};  // The last save, which stamps it.
    Saved<std::string, ComparedSave> AdjustId{this, "adjustId", ""};
    Saved<std::string, Compared> Adid{this, "adid", ""};
    Saved<std::string, Compared> Idfa{this, "idfa", ""};
    Saved<std::string, Compared> Idfv{this, "idfv", ""};
    Saved<std::string, Compared> Gaid{this, "gaid", ""};
    Saved<int, Compared> Platform{this, "platform"};
    Saved<std::string, Compared> Locale{this, "locale", ""};          // The language of the game,
    Saved<std::string, Compared> OrigLocale{this, "origLocale", ""};  // and that of the device at first.
    Saved<std::string, Compared> Country{this, "country", ""};
    Saved<std::string, Compared> Region{this, "region", ""};
    Saved<std::string, Compared> TimeZone{this, "timeZone", ""};
    Saved<std::string, Compared> ResVersion{this, "resVersion", ""};
    Saved<std::string, Compared> NaviveVersion{this, "naviveVersion", ""};  // The program's own version code.
    Saved<std::string, Compared> DeviceModel{this, "deviceModel", ""};
    Saved<std::string, Compared> DeviceType{this, "deviceType", ""};
    Saved<std::string, Compared> DeviceMemory{this, "deviceMemory", ""};
    Saved<std::string, Compared> InviteCode{this, "inviteCode", ""};
    StorageDictionary<std::string, std::string> Abtests{this, "abtests"};
    Saved<std::string, Compared> FirebaseInstanceId{this, "firebaseInstanceId", ""};  // Where pushes go.
    Saved<std::string, Compared> AppleAccountId{this, "appleAccountId", ""};
    Saved<int, Compared> AdsPredictUserGroup{this, "adsPredictUserGroup"};
    StorageMarketing Marketing{this, "marketing"};
    Saved<bool, Compared> AdsUserGroupMarketingOverride{this, "adsUserGroupMarketingOverride"};
    StorageActiveData ActiveData{this, "activeData"};
    Saved<std::int64_t, Compared> AdCountResetTime{this, "adCountResetTime"};
    Saved<int, Compared> AdCountStageState{this, "adCountStageState"};
    Saved<int, Compared> AdRewardWatchedCount{this, "adRewardWatchedCount"};
    StorageDictionary<std::string, std::uint32_t> RemoteGroupIdDatas{this, "remoteGroupIdDatas"};
    StorageDictionary<std::string, StorageConfigHub> ConfigHub{this, "configHub"};  // By module.
    Saved<int, Compared> CampaignTypeCode{this, "campaignTypeCode"};
    StorageDictionary<std::string, std::string> Extensions{this, "extensions", Sync::SaveAndUpload};
    Saved<std::string, Plain> Uploads{this, "uploads", ""};  // The marks of StorageManager::Offer.
    // What StorageManager::NotePlay has counted; less than nothing where an older game was, which doesn't.
    Saved<int, Plain> Deeds{this, "deeds", -1};
    Saved<std::uint64_t, Plain> PlayedAt{this, "playedAt"};  // When it did so last; 0 by an older game.
    // Deeds at that time. An older game that counts them on leaves both of these as they were.
    Saved<int, Plain> PlayedDeeds{this, "playedDeeds", -1};
};
