#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

// What holds for all levels.
struct LevelGlobalJson {
    int LevelDiff_Lowest = 0;  // No level is dealt with fewer kinds than this.
    int Revive_Back_Number = 0;
    int Revive_Autoremove_Number = 0;
    int FastCrashAddTimeAtRevive = 0;
    int FastCrashAddTimeAtTimeUp = 0;
    int FastCrashTimeUpDiamond = 0;
    std::string FastCrashCombo;
    std::string FastCrashTimeTip1;
    int FastCrashTimeTip2 = 0;
    int MainStreamDiff2LevelCounts = 0;
    int VictoryAsFailItemCount = 0;
    int VictoryAsFailReviveCount = 0;
    FIELDS(LevelGlobalJson, LevelDiff_Lowest, Revive_Back_Number, Revive_Autoremove_Number,
           FastCrashAddTimeAtRevive, FastCrashAddTimeAtTimeUp, FastCrashTimeUpDiamond, FastCrashCombo,
           FastCrashTimeTip1, FastCrashTimeTip2, MainStreamDiff2LevelCounts, VictoryAsFailItemCount,
           VictoryAsFailReviveCount)
};

// A level: which board, how many kinds of tiles, and what makes it special.
struct HomeTileLevelConfig {
    int id = 0;
    int layout = 0;
    int difficulty = 0;         // The number of kinds on the board.
    std::string difficultyLow;  // How it gets easier for those who keep losing; also by group of players.
    std::string diff_700;
    std::string diff_200;
    std::string randomState;  // Deals the same board each time; empty deals a new one.
    int type = 0;             // 1: against the clock.
    int matchTime = 0;
    int use2DCard = 0;
    int firstStageLevelGroup = 0;
    std::string blockBanner;
    int bannerTreasure = 0;
    FIELDS(HomeTileLevelConfig, id, layout, difficulty, difficultyLow, diff_700, diff_200, randomState, type,
           matchTime, use2DCard, firstStageLevelGroup, blockBanner, bannerTreasure)

    bool Is2DCard() const { return use2DCard == 1; }
};

// The sections of "Configs/Home/leveldata" that describe the levels themselves.
struct LevelTable {
    std::vector<LevelGlobalJson> global;  // One row.
    std::vector<HomeTileLevelConfig> level_config;
    FIELDS(LevelTable, global, level_config)
};
