#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "ads/formats/ActivityControlRow.h"
#include "ads/formats/VideoShopRows.h"
#include "engine/data/Fields.h"

class RandomSource;
class TableCheck;

// A reward that other tables name by its number.
struct BonusConfig {
    int id = 0;
    PackNumber<"present"> rewardid;
    int num = 0;
    FIELDS(BonusConfig, id, rewardid, num)
};

// A train: one level on each of fourteen days, with a present each, and chests on the way.
struct LevelTrainDataJson {
    static constexpr int Days = 14;

    int id = 0;
    std::string start_date, end_date;  // The train can set out between these.
    int level_group = 0;               // Its levels, among "simple_levels".
    // Other levels for days that are played once more: for the first, the third and so on, and for the rest.
    int level_group_odd = 0, level_group_even = 0;
    int level_per_day = 1;
    std::string bonus;  // "201,60,#3,1,icon_gift": resource, amount and sprite of each day's present.
    int pay_refresh_limit = 0, ad_refresh_limit = 0;  // How often a day can be played once more,
    int pay_refresh_price = 0;                        // and for how many diamonds.
    int open_level = 0, open_day = 0;                 // So many wins, and so many days after the first.
    std::string chests;             // "4#11|8#12,13": so many days, and the numbers of the bonuses.
    std::vector<int> popup_counts;  // The train comes up by itself after so many wins in a row.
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

// The number of a document. Only copies of the same number take each other's place.
struct AdVersionDataJson {
    int version = 0;
    FIELDS(AdVersionDataJson, version)
};

// What holds for one kind of player. These operations throw std::invalid_argument, with the column, for a
// text that isn't as it should be; so do those of the wheel and of the two shops.
struct AdCommonDataJson {
    int userGroup = 0;  // The kind,
    int platform = 0;   // in this group of players.
    // An interstitial comes after so many wins, so many seconds after the day's start, with so many seconds
    // between two, so often a day; and it says thank you with this bonus.
    int adSettingLevel = 0, adOpenTime = 0, adsMinInterval = 0, intTotalPerDay = 0, interstitialADReward = 0;
    int rvshopOpenType = 1;          // 1: the video shop opens after
    int rvshopParameter = 0;         // so many wins.
    int rvshopCD = 0;                // Seconds between two of its visits,
    std::vector<int> rvshopList;     // and its lists, one a day, from the first on again.
    int balloonInterval = 0;         // Seconds between two balloons in a level.
    int balloonMaxCount = 0;         // Parcels that can be bought in a day.
    std::vector<int> ballonOpen;     // The balloons that players can meet.
    std::string levelwinRewardList;  // "5#7,8": a box after a won level holds bonus 5, and one of the others.
    std::string spinStrategy;        // "11,5#12,-1": wheel 11 for the first five turns, then 12 for good.
    int spinCounts = 0, spinCD = 0;  // So many turns for a video, and again after so many seconds.
    std::string spinJackpotRange;    // "15,25": so many turns bring the jackpot at the latest.
    std::vector<int> piggyBankList;  // The piggy banks of a day, one after the other.
    FIELDS(AdCommonDataJson, userGroup, platform, adSettingLevel, adOpenTime, adsMinInterval, intTotalPerDay,
           interstitialADReward, rvshopOpenType, rvshopParameter, rvshopCD, rvshopList, balloonInterval,
           balloonMaxCount, ballonOpen, levelwinRewardList, spinStrategy, spinCounts, spinCD,
           spinJackpotRange, piggyBankList)

    std::vector<int> GenLevelWinBonus(RandomSource& chance) const;
    // The wheel for whoever has turned it so often.
    int GetSpinStrategy(int turns) const;
    std::vector<std::pair<int, int>> SpinStrategy()
        const;  // Wheels, each with the turns before which it ends.
    std::pair<int, int> SpinJackpotRange() const;
};

// A place where a video is offered.
struct RvAdDataJson {
    int id = 0;
    PackName<"placement"> placeId;
    std::vector<int> platformGroup, userGroup;  // For whom.
    int showInterval = 0, limitPerDay = 0;      // Seconds between two of them, and how many a day.
    int bonus = 0;                              // What it brings; 0 for nothing.
    FIELDS(RvAdDataJson, id, placeId, platformGroup, userGroup, showInterval, limitPerDay, bonus)
};

// A place where an interstitial may come.
struct InterstitialAdDataJson {
    int id = 0;
    PackName<"placement"> placeId;
    std::vector<int> platformGroup, userGroup;  // For whom.
    int ifOpen = 0;                             // 0: none comes here.
    FIELDS(InterstitialAdDataJson, id, placeId, platformGroup, userGroup, ifOpen)
};

// A reward wheel. Its first field is the jackpot, a whole set of tiles.
struct SpinDataJson {
    static constexpr int MostFields = 6;

    int id = 0;
    std::string rewardPool, rewardProb;  // The prize of each field, and how often it comes: "1,2", "0.5,3".
    std::string fixedResult;             // The prizes of the first turns.
    int finishJumpSpin = 0;              // The wheel for whoever has this jackpot already; 0: this one.
    FIELDS(SpinDataJson, id, rewardPool, rewardProb, fixedResult, finishJumpSpin)

    std::vector<int> Rewards() const;
    std::vector<double> Chances() const;
    // The field where an arranged turn stops; -1 when there is none.
    int GetFixReward(int turn) const;
    // The field where any other turn stops.
    int GenRetByBase(RandomSource& chance) const;
};

enum class SpinRewardType { Resource = 0, FullTile = 1, SingleTile = 2 };

// What a field of a wheel brings, and what takes its place once that set of tiles is complete.
struct SpinRewardDataJson {
    int id = 0;
    int reward_type = 0, reward_id = 0, num = 0;  // A SpinRewardType, with the resource or the set of tiles.
    std::string atlas, icon;
    int fallback_type = 0, fallback_reward = 0, fallback_num = 0;
    std::string fallback_atlas, fallback_icon;
    FIELDS(SpinRewardDataJson, id, reward_type, reward_id, num, atlas, icon, fallback_type, fallback_reward,
           fallback_num, fallback_atlas, fallback_icon)

    struct Prize {
        SpinRewardType type = SpinRewardType::Resource;
        int id = 0, num = 0;
        std::string atlas, icon;
    };
    Prize Own() const { return {SpinRewardType(reward_type), reward_id, num, atlas, icon}; }
    Prize Fallback() const {
        return {SpinRewardType(fallback_type), fallback_reward, fallback_num, fallback_atlas, fallback_icon};
    }
};

// A safe that fills with diamonds as the player wins chests.
struct PiggyBankDataJson {
    enum Type { Bought = 1, Videos = 2 };

    int id = 0;
    int type = 0;
    OrNone<ProductNumber> iapID;  // The product that opens it,
    int watchTimes = 0;           // or so many videos.
    int gem1st = 0, gem2nd = 0;   // Diamonds from which it can be opened, and the most that it holds.
    int levelGem = 0;             // Diamonds for each chest.
    FIELDS(PiggyBankDataJson, id, type, iapID, watchTimes, gem1st, gem2nd, levelGem)
};

// What holds for everybody. The card is a membership for some days. Its coupons make a purchase of diamonds
// bring more.
struct AdGlobalDataJson {
    // Products that are cards: as they are sold, and for whoever buys the first one of that length.
    ProductNumber MasterCard_7_Days_PurchaseItem, MasterCard_30_Days_PurchaseItem;
    ProductNumber MasterCard_7_Days_First, MasterCard_30_Days_First;
    // The coupons that come with a card, and with a day that was earned with videos; and their seconds.
    int ShopCouponCount_7 = 0, ShopCouponCount_30 = 0, ShopCouponCount_RV = 0;
    int ShopCouponTime_7 = 0, ShopCouponTime_30 = 0, ShopCouponTime_RV = 0;
    int RVMasterCardCount = 0;  // Videos that earn a day.
    // What owners of a card find in the day's gift besides: more diamonds, where it is diamonds; and magnets.
    int DailyBonusAddByMasterCard = 0, DailyBonusAddBubbleByMasterCard = 0;
    // So many seconds before a coupon ends, shop and home say so; the home with a pause in between.
    int ShopCouponExpireTipTimeAtShop = 0, ShopCouponExpireTipTimeAtLobby = 0,
        ShopCouponExpireTipCDAtLobby = 0;
    int LevelCoinAddByMasterCard = 0, LevelCoinAddCountPerDay = 0;  // Coins for each of so many wins a day.
    int MasterCardExpireTipDay = 0, MasterCardExpireTipCD = 0;      // Days; seconds.
    int ShowMasterCardFunc = 0;                                     // 1: the home has a button for it.
    int Daily_Bonus_Level = 0;                   // The day's gift comes after so many won levels,
    int Spin_Open_Level = 0, Spin_Popup_CD = 0;  // and the wheel, which comes up every so many hours.
    int Spin_Once_Diamond = 0;                   // What a turn costs.
    int Spin_Fix_Count = 0;                      // How many turns are arranged.
    int Spin_RV_For_Reroll = 0;                  // 1: a video turns it once more instead.
    std::string PiggyBank_Exist_Time = "0#23";   // The hours between which there are piggy banks.
    int PiggyBank_Unlock_Level = 0;              // Piggy banks come after so many won levels.
    // Seconds before the home, and a level, mentions a full one again.
    int PiggyBank_BackHome_CD = 0, PiggyBank_InGame_CD = 0;
    // The box after a win comes after so many wins, and not in so many levels after he has taken or left it.
    int Levelwin_RVreward_level = 0, Levelwin_RVreward_RV = 0, Levelwin_RVreward_GiveUp = 0;
    int IntSucTime = 0;               // Seconds after which an interstitial has been seen.
    std::string Campaign_Group_Time;  // Players who came earlier stay in their group.
    FIELDS(AdGlobalDataJson, MasterCard_7_Days_PurchaseItem, MasterCard_30_Days_PurchaseItem,
           MasterCard_7_Days_First, MasterCard_30_Days_First, ShopCouponCount_7, ShopCouponCount_30,
           ShopCouponCount_RV, ShopCouponTime_7, ShopCouponTime_30, ShopCouponTime_RV, RVMasterCardCount,
           DailyBonusAddByMasterCard, DailyBonusAddBubbleByMasterCard, ShopCouponExpireTipTimeAtShop,
           ShopCouponExpireTipTimeAtLobby, ShopCouponExpireTipCDAtLobby, LevelCoinAddByMasterCard,
           LevelCoinAddCountPerDay, MasterCardExpireTipDay, MasterCardExpireTipCD, ShowMasterCardFunc,
           Daily_Bonus_Level, Spin_Open_Level, Spin_Popup_CD, Spin_Once_Diamond, Spin_Fix_Count,
           Spin_RV_For_Reroll, PiggyBank_Exist_Time, PiggyBank_Unlock_Level, PiggyBank_BackHome_CD,
           PiggyBank_InGame_CD, Levelwin_RVreward_level, Levelwin_RVreward_RV, Levelwin_RVreward_GiveUp,
           IntSucTime, Campaign_Group_Time)

    std::pair<int, int> PiggyBankHours() const;
};

// What holds for a group of players.
struct ControlDataJson {
    int platform = 0;  // The group.
    int has_mastercard = 0;
    int rvshop_or_rvmarket = 0;  // 1: there is the video shop, 2: the market, 3: both.
    // The market: its places for those who have the card and for all others, so many wins before it opens,
    // and the seconds between two of its visits.
    std::vector<int> rvmarket_master, rvmarket_free;
    int rvmarket_open_level = 0, rvmarket_popup_interval = 0;
    std::optional<std::vector<int>> packGroupOpen;  // The offers that can begin. None: as before.
    FIELDS(ControlDataJson, platform, has_mastercard, rvshop_or_rvmarket, rvmarket_master, rvmarket_free,
           rvmarket_open_level, rvmarket_popup_interval, packGroupOpen)

    bool UseRVShop() const { return rvshop_or_rvmarket == 1 || rvshop_or_rvmarket == 3; }
    bool UseRVMarket() const { return rvshop_or_rvmarket == 2 || rvshop_or_rvmarket == 3; }
};

// Where players of a campaign belong.
struct ServerUserGroupDataJson {
    int userGroup = 0;                             // The server's number,
    PackNumber<"group of players"> platformGroup;  // where he belongs,
    int subUserType = 0;                           // and the kind of player; 0: whatever he is.
    FIELDS(ServerUserGroupDataJson, userGroup, platformGroup, subUserType)
};

// Where players of a country belong.
struct InitPlatformGroupJson {
    std::string country;  // "US"
    PackNumber<"group of players"> platformGroup_Android;
    int platformGroup_IOS = 0;
    FIELDS(InitPlatformGroupJson, country, platformGroup_Android, platformGroup_IOS)
};

// A window that thanks the player for something: it opens once, when the server says that he has taken this
// letter. News are none: they come on the title, and he may have put them away.
struct MailClaimRewardDataJson {
    std::string mail_id;
    WindowName open_ui;
    std::string param;  // What it is opened with.
    FIELDS(MailClaimRewardDataJson, mail_id, open_ui, param)
};

// "Configs/Home/addata": rewards, and what runs beside the way through the levels.
struct AdTable {
    std::vector<AdVersionDataJson> version;  // The first row counts.
    std::vector<AdCommonDataJson> common;
    std::vector<RvAdDataJson> rvad;
    std::vector<BonusConfig> bonus;
    std::vector<InterstitialAdDataJson> interstitialad;
    std::vector<RVShopResDataJson> rvshopresource;
    std::vector<RVShopListDataJson> rvshoplist;
    std::vector<AdGlobalDataJson> global;  // The first row counts.
    std::vector<ControlDataJson> control;
    std::vector<ServerUserGroupDataJson> serverusergroup;
    std::vector<SpinDataJson> spin;
    std::vector<SpinRewardDataJson> spinreward;
    std::vector<PiggyBankDataJson> piggybank;
    std::vector<RVMarketPositionDataJson> rvmarketposition;
    std::vector<RVMarketBonusDataJson> rvmarketbonus;
    std::vector<InitPlatformGroupJson> initplatformgroup;
    std::vector<LevelTrainDataJson> leveltrain;
    std::vector<ActivityControlDataJson> activitycontrol;
    std::vector<MailClaimRewardDataJson> mailclaimreward;
    FIELDS(AdTable, version, common, rvad, bonus, interstitialad, rvshopresource, rvshoplist, global, control,
           serverusergroup, spin, spinreward, piggybank, rvmarketposition, rvmarketbonus, initplatformgroup,
           leveltrain, activitycontrol, mailclaimreward)

    void Check(TableCheck& check);

private:
    void CheckShops(TableCheck& check);
    void CheckPlayers(TableCheck& check);
};
