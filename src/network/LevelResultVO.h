#pragma once

#include <cstdint>
#include <string>

// How a level ended, as it is told to the analytics server.
struct LevelResultVO {
    static constexpr const char* STRING_RESULT_PASS = "pass";
    static constexpr const char* STRING_RESULT_FAIL = "fail";
    static constexpr const char* STRING_RESULT_QUIT = "quit";

    int LevelCount = 0;  // Levels that the player has reached, this one included.
    int LevelId = 0;
    int LayoutId = 0;
    int LevelDifficulty = 0;
    int LevelGroupId = 0;
    int LevelGroupType = 0;
    int RetryTime = 0;
    std::int64_t LevelPlayTime = 0;  // Whole seconds.
    std::string LevelResultStr;
    int GainCoin = 0;
    int BoostsRemoveCount = 0;
    int ShuffleCount = 0;
    int RespawnCount = 0;
    int MoveSteps = 0;  // Triples cleared.
    int LevelType = 0;
    int LevelTypeParam = 0;
    int LevelTypeParam2 = 0;
};
