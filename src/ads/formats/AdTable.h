#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

class TableCheck;

// A reward that other tables name by its number.
struct BonusConfig {
    int id = 0;
    int rewardid = 0;  // The resource.
    int num = 0;
    FIELDS(BonusConfig, id, rewardid, num)
};

// A train: one level on each of fourteen days, with a present each, and chests on the way.
struct LevelTrainDataJson {
    static constexpr int Days = 14;

    int id = 0;
    std::string start_date, end_date;  // It can set out between these.
    int level_group = 0;               // Its levels, among "simple_levels".
    // Other levels for days that are played once more: for the first, the third and so on, and for the rest.
    int level_group_odd = 0, level_group_even = 0;
    int level_per_day = 1;
    std::string bonus;  // "201,60,#3,1,icon_gift": resource, amount and sprite of each day's present.
    int pay_refresh_limit = 0, ad_refresh_limit = 0;  // How often a day can be played once more,
    int pay_refresh_price = 0;                        // and for how many diamonds.
    int open_level = 0, open_day = 0;                 // So many wins, and so many days after the first.
    std::string chests;             // "4#11|8#12,13": so many days, and the numbers of the bonuses.
    std::vector<int> popup_counts;  // It comes up by itself after so many wins in a row.
    FIELDS(LevelTrainDataJson, id, start_date, end_date, level_group, level_group_odd, level_group_even,
           level_per_day, bonus, pay_refresh_limit, ad_refresh_limit, pay_refresh_price, open_level, open_day,
           chests, popup_counts)

    struct Present {
        int resource = 0, amount = 0;
        std::string sprite;  // Empty: the resource's own.
    };
    struct Chest {
        int days = 0;
        std::vector<int> bonuses;
    };
    // These throw std::invalid_argument, with the column, for a text that isn't as it should be.
    std::vector<Present> Presents() const;
    std::vector<Chest> Chests() const;
};

// What holds for everybody. The card is a membership for some days. Its coupons make a purchase of diamonds
// bring more.
struct AdGlobalDataJson {
    // Products that are cards: as they are sold, and for whoever buys the first one of that length.
    int MasterCard_7_Days_PurchaseItem = 0, MasterCard_30_Days_PurchaseItem = 0;
    int MasterCard_7_Days_First = 0, MasterCard_30_Days_First = 0;
    // The coupons that come with a card, and with a day that was earned with videos; and their seconds.
    int ShopCouponCount_7 = 0, ShopCouponCount_30 = 0, ShopCouponCount_RV = 0;
    int ShopCouponTime_7 = 0, ShopCouponTime_30 = 0, ShopCouponTime_RV = 0;
    int RVMasterCardCount = 0;  // So many videos earn a day.
    int DailyBonusAddByMasterCard = 0, DailyBonusAddBubbleByMasterCard = 0;
    // So many seconds before a coupon ends, shop and home say so; the home with a pause in between.
    int ShopCouponExpireTipTimeAtShop = 0, ShopCouponExpireTipTimeAtLobby = 0,
        ShopCouponExpireTipCDAtLobby = 0;
    int LevelCoinAddByMasterCard = 0, LevelCoinAddCountPerDay = 0;  // Coins for each of so many wins a day.
    int MasterCardExpireTipDay = 0, MasterCardExpireTipCD = 0;      // Days; seconds.
    int ShowMasterCardFunc = 0;                                     // 1: the home has a button for it.
    FIELDS(AdGlobalDataJson, MasterCard_7_Days_PurchaseItem, MasterCard_30_Days_PurchaseItem,
           MasterCard_7_Days_First, MasterCard_30_Days_First, ShopCouponCount_7, ShopCouponCount_30,
           ShopCouponCount_RV, ShopCouponTime_7, ShopCouponTime_30, ShopCouponTime_RV, RVMasterCardCount,
           DailyBonusAddByMasterCard, DailyBonusAddBubbleByMasterCard, ShopCouponExpireTipTimeAtShop,
           ShopCouponExpireTipTimeAtLobby, ShopCouponExpireTipCDAtLobby, LevelCoinAddByMasterCard,
           LevelCoinAddCountPerDay, MasterCardExpireTipDay, MasterCardExpireTipCD, ShowMasterCardFunc)
};

// What holds for a group of players.
struct ControlDataJson {
    int platform = 0;  // The group.
    int has_mastercard = 0;
    FIELDS(ControlDataJson, platform, has_mastercard)
};

// "Configs/Home/addata": rewards, and what runs beside the way through the levels.
struct AdTable {
    std::vector<BonusConfig> bonus;
    std::vector<AdGlobalDataJson> global;  // The first row counts.
    std::vector<ControlDataJson> control;
    std::vector<LevelTrainDataJson> leveltrain;
    FIELDS(AdTable, bonus, global, control, leveltrain)

    void Check(TableCheck& check);
};
