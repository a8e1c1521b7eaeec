/*
 * Counts the active holds in held_; moving one hands over its flag without changing the count, so
 * each Take is released once.
 */
#include "tilegame/progression/LevelPauseHold.h"

#include <utility>

LevelPauseHold LevelPauseHold::Take() {
    LevelPauseHold hold;
    hold.isHolding_ = true;
    ++held_;
    return hold;
}

LevelPauseHold::LevelPauseHold(LevelPauseHold&& other) noexcept
    : isHolding_(std::exchange(other.isHolding_, false)) {}

LevelPauseHold& LevelPauseHold::operator=(LevelPauseHold&& other) noexcept {
    if (this == &other) return *this;
    // Its own hold goes first; otherwise overwriting the flag could leave the count too high.
    Release();
    isHolding_ = std::exchange(other.isHolding_, false);
    return *this;
}

void LevelPauseHold::Release() {
    if (std::exchange(isHolding_, false)) --held_;
}
