#pragma once

#include <string>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"

// A balloon that drops into a level and sells a parcel.
struct BalloonDataJson {
    int id = 0;
    int type = 0;                    // 0: rewards by chance; 1: offers back what the player has spent.
    std::vector<int> levelGroups;    // Where it appears; -1: everywhere.
    int chance = 0;                  // In 100 tries.
    int score = 0;                   // Type 1: so much must have been spent in the level.
    int time = 0;                    // So many seconds it stays,
    int startTime = 0, endTime = 0;  // and only between these of the level it drops.
    std::string rewards;             // Type 0: "1,2#3", groups of bonuses of which one is drawn.
    int maxCount = 0;                // In one level.
    int buyType = 0;                 // 1: diamonds, 2: videos, 3: money.
    int buyParam = 0;                // How many, or the product.
    OrNone<TextKey> sayText;         // Its speech.
    OrNone<PackName<"sprite", "UITileAtlas/">> balloonColor;
    FIELDS(BalloonDataJson, id, type, levelGroups, chance, score, time, startTime, endTime, rewards, maxCount,
           buyType, buyParam, sayText, balloonColor)

    // Throws std::invalid_argument, with the column, for a text that isn't as it should be.
    std::vector<std::vector<int>> Rewards() const;
};

// Something in a balloon's parcel.
struct BalloonBonusDataJson {
    int id = 0;
    PackNumber<"present"> rewardid;
    int num = 0;
    FIELDS(BalloonBonusDataJson, id, rewardid, num)
};

// A run of wins with a reward at the end of each of its four phases. It begins whenever the player's wins are
// a multiple of `levelActive`.
struct LevelRushDataJson {
    int levelActive = 0;
    int count1 = 0, count2 = 0, count3 = 0, count4 = 0;  // The wins of each phase.
    std::string bonus1, bonus2, bonus3, bonus4;          // "201,100"
    int isActive = 0;                                    // 1: it can begin.
    FIELDS(LevelRushDataJson, levelActive, count1, count2, count3, count4, bonus1, bonus2, bonus3, bonus4,
           isActive)

    // The wins at the end of a phase, 0 to 3, counted from the first of the rush.
    int EndOfPhase(int phase) const;
    int FullCount() const { return EndOfPhase(3); }
    // The phase after so many wins; 4 when all is done.
    int PhaseOf(int wins) const;
};
