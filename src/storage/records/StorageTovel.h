#pragma once

#include "storage/StorageDictionary.h"
#include "storage/StorageList.h"
#include "storage/records/StorageAmount.h"

using StorageTovelCoin = StorageAmount;
using StorageTovelDiamond = StorageAmount;

// When the player was asked to rate the game.
class StorageTovelRateUs : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Compared> Finished{this, "finished"};  // The player won't be asked again.
    Saved<std::int64_t, Compared> LastPopUpTime{this, "lastPopUpTime"};
    Saved<int, Compared> PopTimesiOS{this, "popTimesiOS"};                 // Unused.
    Saved<std::int64_t, Compared> LastPopiOSTime{this, "lastPopiOSTime"};  // Unused.
};

// When the player was asked for a like.
class StorageTovelLikeUs : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<bool, Compared> IsLiked{this, "isLiked"};
    Saved<std::int64_t, Compared> Dt{this, "dt"};  // The last time.
    Saved<bool, Counted> Has_popuped{this, "has_popuped"};
};

// How often another game of the makers was shown to the player.
class StorageTovelPromotion : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Compared> WatchCount{this, "watchCount"};
    Saved<std::int64_t, Compared> LastEnergyWatchTime{this, "lastEnergyWatchTime"};  // Unused.
    Saved<std::int64_t, Compared> LastWatchTime{this, "lastWatchTime"};              // Unused.
};

// The player's wallet, and some switches. Moments are milliseconds: those of energy by
// CommonUtils::GetUTCTime, the others by its GetTimeStamp.
class StorageTovel : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<int, Compared> LevelIndex{this, "levelIndex"};                // Unused.
    StorageList<int> LevelProgressArr{this, "levelProgressArr"};        // Unused.
    StorageDictionary<std::string, bool> WorldData{this, "worldData"};  // Unused.
    // Resources without a place of their own, by their number.
    StorageDictionary<std::string, int> BoostsData{this, "boostsData", Sync::Save};
    // Unused.
    StorageDictionary<std::string, int> ChapterUnlockKeys{this, "chapterUnlockKeys", Sync::Save};
    StorageDictionary<std::string, int> BoostsBuyData{this, "boostsBuyData"};  // Unused.
    // Nothing writes it any more.
    StorageDictionary<std::string, int> BoostsFromIAPData{this, "boostsFromIAPData"};
    StorageTovelRateUs RateUsData{this, "rateUsData"};
    StorageTovelLikeUs LikeUsData{this, "likeUsData"};
    StorageDictionary<std::string, int> AdVideoWatchCount{this, "adVideoWatchCount"};         // Unused.
    StorageDictionary<std::string, std::int64_t> AdVideoWatchTime{this, "adVideoWatchTime"};  // Unused.
    StorageDictionary<std::string, bool> InjectedData{this, "injectedData"};                  // Unused.
    // By game.
    StorageDictionary<std::string, StorageTovelPromotion> PromotionDataNew{this, "promotionDataNew"};
    Saved<std::int64_t, Compared> LastPromotionPopTime{this, "lastPromotionPopTime"};
    Saved<std::string, Compared> LastPromotionPopAppName{this, "lastPromotionPopAppName"};
    Saved<int, ComparedSave> Energy{this, "energy"};
    // Milliseconds; when the current refill began.
    Saved<std::int64_t, Compared> LastAddEnergyTime{this, "lastAddEnergyTime"};
    Saved<int, Compared> LastLoginDay{this, "lastLoginDay"};                        // Unused.
    Saved<int, Compared> ConsecutiveLoginDays{this, "consecutiveLoginDays"};        // Unused.
    Saved<int, Compared> TotalLoginDays{this, "totalLoginDays"};                    // Unused.
    Saved<int, Compared> LastClaimDailyBonusDay{this, "lastClaimDailyBonusDay"};    // Unused.
    Saved<int, Compared> LeftWatchCount{this, "leftWatchCount"};                    // Unused.
    Saved<std::int64_t, Compared> LastWatchTime{this, "lastWatchTime"};             // Unused.
    Saved<int, Compared> NewBeeTimeLeftInSeconds{this, "newBeeTimeLeftInSeconds"};  // Unused.
    Saved<std::int64_t, Compared> UnlimitEnergyEndUTCTimeInSeconds{this, "unlimitEnergyEndUTCTimeInSeconds"};
    Saved<int, ComparedSave> Diamond{this, "diamond"};  // Of old saves; see MergedDiamond.
    // Under one key, that of the first island.
    StorageDictionary<std::string, StorageTovelCoin> Coin{this, "coin", Sync::Save};
    StorageTovelDiamond TovelingDiamond{this, "tovelingDiamond"};
    // What old saves held has been taken over.
    Saved<bool, ComparedSave> MergedDiamond{this, "mergedDiamond"};
    Saved<std::string, ComparedSave> TaskDay{this, "taskDay"};                 // The day of the daily tasks,
    StorageDictionary<int, int> TaskProcess{this, "taskProcess", Sync::Save};  // and how far each is.
    // Of energy from friends.
    Saved<std::int64_t, Compared> LastAcceptEnergyTime{this, "lastAcceptEnergyTime"};
    Saved<int, Compared> LastAcceptEnergyCount{this, "lastAcceptEnergyCount"};
    Saved<std::string, Compared> CurrentPromotionAppName{this, "currentPromotionAppName"};     // Unused.
    Saved<std::string, Compared> CurrentPromotionFromName{this, "currentPromotionFromName"};   // Unused.
    Saved<std::string, Compared> ResVersion{this, "resVersion"};                               // Unused.
    Saved<std::int64_t, Compared> AdEnterGameCoolDownTime{this, "adEnterGameCoolDownTime"};    // Unused.
    Saved<std::int64_t, Compared> AdResetTime{this, "adResetTime"};                            // Unused.
    Saved<int, Compared> AdSettingWatchCount{this, "adSettingWatchCount"};                     // Unused.
    Saved<bool, Compared> FacebookBindingRewardFetched{this, "facebookBindingRewardFetched"};  // Unused.
    Saved<int, Compared> OpenStoreTimesWithoutPayment{this, "openStoreTimesWithoutPayment"};   // Unused.
    Saved<bool, Compared> MusicClose{this, "musicClose"};
    Saved<bool, Compared> SoundEffectClose{this, "soundEffectClose"};
    Saved<bool, ComparedSave> Privacy_agreed{this, "privacy_agreed"};
    Saved<std::int64_t, Compared> FacebookLoginLastPopTime{this, "facebookLoginLastPopTime"};
};
