#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"
#include "tilegame/progression/formats/DiffLowParam.h"
#include "tilegame/progression/formats/LevelGroups.h"
#include "tilegame/progression/formats/LevelItems.h"
#include "tilegame/progression/formats/LevelOffers.h"

class TableCheck;

// What a player sees and hears of a quick triple in a level against the clock.
struct FastCrashComboRes {
    int show_limit_count = 0;  // For combos up to this count.
    int cd_time = 0;           // Seconds in which the next triple carries it on.
    std::string res_path;      // The effect of the combo, and whether it stands where the tiles were.
    bool use_tile_pos = false;
    std::string merge_effect;  // The effect where they vanish.
    std::string sound_fp;
};

// What holds for all levels.
struct LevelGlobalJson {
    int LevelDiff_Lowest = 0;  // No level is dealt with fewer kinds than this.

    // A revive sends so many tiles back to the board, then completes so many kinds of those in the seats.
    int Revive_Back_Number = 0, Revive_Autoremove_Number = 0;

    // Levels against the clock: seconds that a revive brings, seconds for a price when the time is up.
    int FastCrashAddTimeAtRevive = 0;
    int FastCrashAddTimeAtTimeUp = 0, FastCrashTimeUpDiamond = 0;
    std::string FastCrashCombo;     // "5,4,effect,1,burst,sound#..."
    std::string FastCrashTimeTip1;  // Seconds left at which the clock calls: "60,30",
    int FastCrashTimeTip2 = 0;      // and from which on it hurries.

    int MainStreamDiff2LevelCounts = 0;  // After so many wins the main stream gets harder.
    // A win with so many props or revives was a hard one.
    int VictoryAsFailItemCount = 0, VictoryAsFailReviveCount = 0;
    FIELDS(LevelGlobalJson, LevelDiff_Lowest, Revive_Back_Number, Revive_Autoremove_Number,
           FastCrashAddTimeAtRevive, FastCrashAddTimeAtTimeUp, FastCrashTimeUpDiamond, FastCrashCombo,
           FastCrashTimeTip1, FastCrashTimeTip2, MainStreamDiff2LevelCounts, VictoryAsFailItemCount,
           VictoryAsFailReviveCount)

    // These throw std::invalid_argument, with the column, for a text that isn't as it should be.
    std::vector<FastCrashComboRes> Combos() const;
    std::vector<int> TimeTips() const;
};

// A level: which board, how many kinds of tiles, and what makes it special.
struct HomeTileLevelConfig {
    int id = 0;
    PackNumber<"layout"> layout;
    int difficulty = 0;         // The number of kinds on the board.
    std::string difficultyLow;  // How it gets easier for those who keep losing: "2;1;3".
    std::string diff_700;       // The same for two groups of players, where it differs.
    std::string diff_200;
    std::string randomState;       // Deals the same board each time; empty deals a new one.
    int type = 0;                  // 1: against the clock.
    int matchTime = 0;             // Seconds.
    int use2DCard = 0;             // 1: the tiles are flat cards.
    int firstStageLevelGroup = 0;  // A board of this group comes first.
    std::string blockBanner;       // The blockers in its seats, by their keys: "1,3".
    int bannerTreasure = 0;        // The treasure box in its seats, by its key.
    FIELDS(HomeTileLevelConfig, id, layout, difficulty, difficultyLow, diff_700, diff_200, randomState, type,
           matchTime, use2DCard, firstStageLevelGroup, blockBanner, bannerTreasure)

    bool Is2DCard() const { return use2DCard == 1; }
    // These throw std::invalid_argument, with the column, for a text that isn't as it should be.
    std::vector<int> BannerBlocks() const;
    std::optional<DiffLowParam> GetLowerParam(int playerGroup) const;
};

// "Configs/Home/leveldata"
struct LevelTable {
    std::vector<LevelGlobalJson> global;  // One row.
    std::vector<HomeTileLevelConfig> level_config;
    std::vector<LevelGroupJson> level_group;
    std::vector<LevelCountDataJson> level_count;
    std::vector<BalloonDataJson> balloon;
    std::vector<BalloonBonusDataJson> balloonbonus;
    std::vector<LevelRushDataJson> levelrush;
    std::vector<SimpleLevelsJson> simple_levels;
    std::vector<LevelItemsJson> levelitems;
    FIELDS(LevelTable, global, level_config, level_group, level_count, balloon, balloonbonus, levelrush,
           simple_levels, levelitems)

    void Check(TableCheck& check);
};
