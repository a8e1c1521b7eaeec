#pragma once

#include <cstdint>

// What the player has done in the running play.
struct LevelRuntimeVO {
    int FirstEnterFlag = 0;  // 1: the last result was a win; 2: it wasn't.
    std::int64_t LevelStartTime = 0;
    int UseRetreatBoostTimes = 0;  // Props: steps back,
    int UseMathBoostTimes = 0;     // completed triples,
    int UseRefreshBoostTimes = 0;  // shuffles.
    int ResurrectTimes = 0;
    int CollectionBannerMaxLength = 0;  // The most seats that were ever taken.
    bool RetryPlay = false;
};
