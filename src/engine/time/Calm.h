#pragma once

#include <cmath>

#include "engine/time/Clock.h"

// What moves slowly needn't do so in each frame: some times a second are enough, and in between the picture
// can stay as it is. All that is equally calm, by the same clock, moves in the same frames.
inline bool IsDue(float movesPerSecond, bool realTime = false) {
    if (movesPerSecond <= 0) return true;
    constexpr double hair = 0.001;  // Frames often end just there, and count once.
    const double now = (realTime ? Clock::RealTime() : Clock::GameTime()) * movesPerSecond + hair;
    const double step = (realTime ? Clock::RealFrameTime() : Clock::FrameTime()) * movesPerSecond;
    return std::floor(now) > std::floor(now - step);
}
