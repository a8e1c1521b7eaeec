#pragma once

#include <optional>

// Whoever works on the game can begin with a level, without title and home: "--level 10005".
namespace LevelOption {

// The level that was asked for, or none.
inline std::optional<int> asked;
inline std::optional<int> Level() { return asked; }
// Ends the program with one line and exit code 2 when there is no such level. The table of levels must be
// read.
void Check();

// ---- Spare: the game does without these ----

// None again for the next game of the same process.
void Ask(std::optional<int> level);

}  // namespace LevelOption
