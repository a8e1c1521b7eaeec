#pragma once

#include <optional>

// "--level 10005": the game begins with this level, without title and home.
namespace LevelOption {

// The level that was asked for, or none.
std::optional<int> Level();
// Ends the program with one line and exit code 2 when there is no such level. The table of levels must be
// read.
void Check();

}  // namespace LevelOption
