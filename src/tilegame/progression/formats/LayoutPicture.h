#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "tilegame/progression/formats/M3LevelLayout.h"

struct LevelTable;

// Reads a board drawn as text: one picture for each layer, the lowest first, with a line "----" between them.
// A line is half a tile high, two characters are half a tile wide, and the pictures lie on top of each other
// as they stand:
//
//         [  ]
//     [  ][__][  ]
//     [__]    [__]
//
// Lines that begin with "//" are remarks. Throws, with the line and the reason, when something is no tile or
// the board could never be cleared.
M3LevelLayout ReadLayoutPicture(std::string_view text);

// What is wrong with the levels of a table, given the numbers of the layouts that exist.
std::vector<std::string> LevelFaults(const LevelTable& table, const std::set<int>& layouts);
