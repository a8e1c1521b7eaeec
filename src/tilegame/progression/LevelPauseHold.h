#pragma once

// Keeps the level still for as long as it is kept: no tap counts and no time runs. A window takes one when it
// opens and releases it when its close has ended, so windows may close over each other in any order. It is a
// member of the window, and ends with it at the latest.
class LevelPauseHold {
public:
    LevelPauseHold() = default;  // Holds nothing.
    static LevelPauseHold Take();
    // Whether anybody keeps the level still.
    static bool IsAnyHeld() { return held_ > 0; }

    LevelPauseHold(LevelPauseHold&& other) noexcept;
    LevelPauseHold& operator=(LevelPauseHold&& other) noexcept;
    ~LevelPauseHold() { Release(); }

    void Release();

private:
    bool isHolding_ = false;
    inline static int held_ = 0;
};
