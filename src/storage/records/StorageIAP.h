#pragma once

#include "storage/Saved.h"
#include "storage/StorageList.h"

// One thing bought in the store.
class StoragePurchaseRecord : public StorageBase {
public:
    using StorageBase::StorageBase;
    Saved<std::string, Plain> ProductID{this, "product_id"};
    Saved<std::int64_t, Plain> Time{this, "time"};                    // By CommonUtils::GetTimeStamp.
    Saved<std::string, Plain> TransactionID{this, "transaction_id"};  // The store's.
};

// What the player has paid for: purchases, the master card with its daily coins, coupons.
class StorageIAP : public StorageBase {
public:
    using StorageBase::StorageBase;
    StorageList<StoragePurchaseRecord> IAPRecords{this, "iap_records", Sync::Save};
    // Milliseconds since 1970, UTC.
    Saved<std::int64_t, CountedSave> MastercardEndTime{this, "mastercard_end_time"};
    StorageList<std::int64_t> ShopCoupons{this, "shop_coupons", Sync::Save};  // When each runs out; UTC.
    // Whether the player had a card when the game last looked.
    Saved<bool, CountedSave> LastMasterCardState{this, "last_master_card_state"};
    Saved<std::int64_t, CountedSave> LastBeginMasterCardLevelCoinTime{
        this, "last_begin_mastercard_level_coin_time"};
    Saved<int, CountedSave> MasterCardLevelCoinCount{this, "mastercard_level_coin_count"};
    Saved<std::int64_t, CountedSave> LastTipCouponExpireInLobby{this, "last_tip_coupon_expire_in_lobby"};
    // The home gives no reminder before this; UTC.
    Saved<std::int64_t, CountedSave> LastMastercardExpireTipAtLobbyTime{
        this, "last_mastercard_expire_tip_at_lobby_time"};
    // The last coupons that have run out. When the clock was wrong, they are good again.
    StorageList<std::int64_t> EndedShopCoupons{this, "ended_shop_coupons", Sync::Save};
};
