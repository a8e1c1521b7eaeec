#pragma once

#include <cmath>

#include "engine/time/Clock.h"

// What moves slowly needn't do so in each frame: some times a second are enough, and in between the picture
// can stay as it is. All that is equally calm moves in the same frames.
inline bool IsDue(float movesPerSecond) {
    if (movesPerSecond <= 0) return true;
    constexpr double hair = 0.001;  // Frames often end just there, and count once.
    const double now = Clock::GameTime() * movesPerSecond + hair;
    return std::floor(now) > std::floor(now - Clock::FrameTime() * movesPerSecond);
}
