#pragma once

#include <string>
#include <vector>

#include "config/tables/formats/PackName.h"
#include "engine/data/Fields.h"
#include "storage/resources/ResData.h"

class TableCheck;

// A reward that the events' own rows name by its number.
struct ActivityBonusJson {
    int id = 0;
    int rewardid = 0, num = 0;  // The resource, and how much of it.
    std::string icon_res;  // Its picture, in "UICommonAtlas"; in "ThanksGivingAtlas" for the slot machine.
    int bonus_type = 0;    // 0: a resource. Any other: an effect of the tiles.
    FIELDS(ActivityBonusJson, id, rewardid, num, icon_res, bonus_type)

    ResData ToResData() const;
    bool IsEffect() const { return bonus_type != 0; }
};

// Where an event's entrance is on the main screen.
using EntranceName = PackName<"node", "Prefabs/UI/Home/UIMainGroup:">;

// Summer at the beach: three wins in a row bring a tile.
struct SummerBeachConfig {
    static constexpr int Groups = 20, LevelsPerGroup = 3;  // One group for each tile of the set.

    int levelGroup = 0;  // Its levels, three for each group.
    EntranceName uiEntranceMain;
    int enterWinNumber = 0;                // So many other wins open a group.
    PackName<"sound", "Audios/BGM/"> bgm;  // The music of its levels.
    PackNumber<"set of tiles"> tileReward;
    int extraClaimDiamondNum = 0;   // Diamonds for a video with the tile.
    PackName<"sprite"> inGameBack;  // The picture over the seats.
    int popupInterval = 0;          // Its window comes up by itself after so many seconds.
    std::string levelPassRewards;   // What each of its levels brings: "201,80".
    FIELDS(SummerBeachConfig, levelGroup, uiEntranceMain, enterWinNumber, bgm, tileReward,
           extraClaimDiamondNum, inGameBack, popupInterval, levelPassRewards)
};

// What the events with a room have in common. Each one's row names what it uses of this, and has more.
struct RoomEventConfig {
    int roomID = 0;
    EntranceName uiEntranceMain;

    // Its gift shop: rows of "bonus". The offer in the middle can be bought so often, and the right one comes
    // for so many videos; on the next day, at that hour, both are there again.
    int giftLeftBonus = 0;
    std::vector<int> giftCenterBonus, giftRightBonus;
    int giftResetTime = 0;
    int giftCenterBuyCount = 0, giftRightRVCount = 0;
    // What the first two cost: a product of the store, coins or diamonds.
    OrNone<ProductNumber> giftLeftIAPID, giftCenterIAPID;
    int giftLeftCoinCount = 0, giftCenterCoinCount = 0;
    int giftLeftDiamondCount = 0, giftCenterDiamondCount = 0;
};

// Valentine's Day: each win brings flowers, and flowers furnish a room for two.
struct Valentine2022Config : RoomEventConfig {
    int initFlowerCount = 0;                                   // Flowers at the first visit,
    int dailyBonusFlower = 0, dailyBonusFlowerMasterCard = 0;  // with the day's gift,
    int levelFlower = 0;                                       // and for a won level:
    int levelDoubleAdCountPerDay = 0;                          // twice as many for a video, so often a day.
    int popUpEnterInterval = 0;                                // It invites the player after so many seconds.
    FIELDS(Valentine2022Config, roomID, uiEntranceMain, initFlowerCount, giftLeftBonus, giftCenterBonus,
           giftRightBonus, giftResetTime, giftLeftDiamondCount, giftCenterDiamondCount, giftCenterBuyCount,
           giftRightRVCount, dailyBonusFlower, dailyBonusFlowerMasterCard, popUpEnterInterval, levelFlower,
           levelDoubleAdCountPerDay)
};

// Christmas: each place of a cabin is won with one, two or three levels, and each try costs a bell.
struct Christmas2021Config : RoomEventConfig {
    static constexpr int FirstPlace = 4990201;  // Its level is a present.

    // Places by the number of their levels, and in the order in which they are shown: "4990201,4990202".
    std::string NodesWithOneLevel, NodesWithTwoLevels, NodesWithThreeLevels, NodeOrder;
    int initBellCount = 0;
    std::vector<int> homeLayers;  // The layers of the room that its list goes through.
    int dailyBonusXrimasCoin = 0, dailyBonusXrimasCoinMasterCard = 0;
    int popUpEnterInterval = 0;    // Unused.
    std::vector<int> shrinkNodes;  // The list folds for these, so that they can be seen.
    FIELDS(Christmas2021Config, roomID, uiEntranceMain, NodesWithOneLevel, NodesWithTwoLevels,
           NodesWithThreeLevels, NodeOrder, initBellCount, giftLeftBonus, giftCenterBonus, giftRightBonus,
           giftResetTime, giftLeftCoinCount, giftCenterCoinCount, giftCenterBuyCount, giftRightRVCount,
           homeLayers, dailyBonusXrimasCoin, dailyBonusXrimasCoinMasterCard, popUpEnterInterval, shrinkNodes)
};

// Thanksgiving: a slot machine brings the places of a room, one after the other.
struct ThanksGiving2021Config : RoomEventConfig {
    static constexpr std::size_t FewestFields = 5;  // On the reels.

    // The places in the order in which they are won, and what each one's field brings from then on.
    std::vector<int> rewardNodes, nodesFallback;
    int leastBonus = 0;  // For a turn that hits nothing.
    // The chance of the first turn after a hit, and how much it grows with each other one, until all places
    // are won; how often a hit is the next place; and the chances after that.
    float baseHitProb = 0, baseHitAccProb = 0;
    float hitProbFurniture = 0;
    float finalBaseProb = 0, finalAccProb = 0;
    // So many turns a day bring something more.
    int progress1Count = 0, progress2Count = 0;
    int normalProgressBonus = 0, fullProgressBonus1 = 0, fullProgressBonus2 = 0;
    int dailyBonusThanksGivingCoin = 0, dailyBonusThanksGivingCoinMasterCard = 0;
    std::vector<int> lastBonuses;  // These fill the fields that no place takes.
    // Each so many won levels bring a coin, up to so many coins a day; that begins anew at this hour.
    int levelCountPerGain = 0, levelGainCoinCount = 0, levelGainRefreshTime = 0;
    int initPumpkinCoin = 0;
    FIELDS(ThanksGiving2021Config, roomID, uiEntranceMain, rewardNodes, nodesFallback, leastBonus,
           baseHitProb, baseHitAccProb, hitProbFurniture, progress1Count, progress2Count, normalProgressBonus,
           fullProgressBonus1, fullProgressBonus2, finalBaseProb, finalAccProb, dailyBonusThanksGivingCoin,
           dailyBonusThanksGivingCoinMasterCard, lastBonuses, giftLeftBonus, giftCenterBonus, giftRightBonus,
           giftResetTime, giftLeftIAPID, giftCenterIAPID, giftCenterBuyCount, giftRightRVCount,
           levelGainCoinCount, levelGainRefreshTime, levelCountPerGain, initPumpkinCoin)
};

// Easter: levels bring eggs, and in each egg is something: a place of the garden room, an effect, a prop.
struct Easter2022Config : RoomEventConfig {
    // The button beside its entrance that leads to the eggs.
    PackName<"node", "Prefabs/UI/Home/UIMainGroup:Root/ActivityUI/Viewport/Content/"> eggEntranceMain;
    int eggLimitPerDay = 0;
    int eggWinLevel = 0, eggFailLevel = 0;
    std::vector<int> rewardNodes;  // The places, in the order in which they are won.
    std::string rewardBonus;       // What else is in the eggs, and how often: "1#30,2#12".
    int dailyBonusEgg = 0, dailyBonusEggMasterCard = 0;
    FIELDS(Easter2022Config, roomID, uiEntranceMain, eggEntranceMain, eggLimitPerDay, eggWinLevel,
           eggFailLevel, rewardNodes, rewardBonus, giftLeftBonus, giftCenterBonus, giftRightBonus,
           giftResetTime, giftLeftIAPID, giftCenterIAPID, giftCenterBuyCount, giftRightRVCount, dailyBonusEgg,
           dailyBonusEggMasterCard)

    // `rewardBonus` as numbers. Throws std::invalid_argument when it can't be read.
    std::vector<std::pair<int, int>> Bonuses() const;
};

// "ActivityConfig/activitydata": the rules of the events, each in a section with one row.
struct ActivityTable {
    std::vector<ActivityBonusJson> bonus;
    std::vector<SummerBeachConfig> summerbeach;
    std::vector<ThanksGiving2021Config> activity_thanksgiving2021;
    std::vector<Christmas2021Config> activity_christmas2021;
    std::vector<Valentine2022Config> activity_valentine2022;
    std::vector<Easter2022Config> activity_easter2022;
    FIELDS(ActivityTable, bonus, summerbeach, activity_thanksgiving2021, activity_christmas2021,
           activity_valentine2022, activity_easter2022)

    void Check(TableCheck& check);
};
