#pragma once

#include <string_view>

#include "tilegame/progression/formats/M3LevelLayout.h"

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
