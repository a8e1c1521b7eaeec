#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

class TableCheck;

// A reward that the events' own rows name by its number.
struct ActivityBonusJson {
    int id = 0;
    int rewardid = 0, num = 0;  // The resource, and how much of it.
    std::string icon_res;
    int bonus_type = 0;
    FIELDS(ActivityBonusJson, id, rewardid, num, icon_res, bonus_type)
};

// Summer at the beach: three wins in a row bring a tile.
struct SummerBeachConfig {
    static constexpr int Groups = 20, LevelsPerGroup = 3;  // One group for each tile of the set.

    int levelGroup = 0;            // Its levels, three for each group.
    std::string uiEntranceMain;    // Where its entrance is on the main screen.
    int enterWinNumber = 0;        // So many other wins open a group.
    std::string bgm;               // The music of its levels.
    int tileReward = 0;            // The set of tiles.
    int extraClaimDiamondNum = 0;  // Diamonds for a video with the tile.
    std::string inGameBack;        // The picture over the seats.
    int popupInterval = 0;         // Its window comes up by itself after so many seconds.
    std::string levelPassRewards;  // What each of its levels brings: "201,80".
    FIELDS(SummerBeachConfig, levelGroup, uiEntranceMain, enterWinNumber, bgm, tileReward,
           extraClaimDiamondNum, inGameBack, popupInterval, levelPassRewards)
};

// "ActivityConfig/activitydata": the rules of the events, each in a section with one row.
struct ActivityTable {
    std::vector<ActivityBonusJson> bonus;
    std::vector<SummerBeachConfig> summerbeach;
    FIELDS(ActivityTable, bonus, summerbeach)

    void Check(TableCheck& check);
};
