#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/Geometry.h"

// Notices taps on the board: fingers that came down and were lifted while the board was played, however far
// they moved. It is asked in every frame of play; a frame without a question was a pause, and a pause forgets
// the fingers that are down.
class Match3Input {
public:
    // Whether a tap ended in this frame; with several, the last one counts.
    bool HasInput();
    // False during a pause.
    bool IsAsked() const;
    Vec2 CurInput;  // Where, in pixels from the lower left corner.

private:
    std::vector<int> m_PressedTouches_;
    std::int64_t lastFrame_ = 0;
};
