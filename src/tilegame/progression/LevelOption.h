#pragma once

#include <optional>

// "--level 10005": the game begins with this level, without title and home.
namespace LevelOption {

// The level that was asked for, or none.
std::optional<int> Level();
// Throws a UsageError when there is no such level. The starter pack must be known.
void Check();

}  // namespace LevelOption
