#pragma once

#include <vector>

#include "tilegame/board/rules/M3QuickPlay.h"

// Looks for an order of taps that wins a dealt board, with nothing but the seats. Empty when it finds none.
std::vector<int> Solve(M3QuickPlay& play, int attempts = 10);

// Lets a careful player try the board this many times, and gives the share of wins. This player sees the open
// tiles only: finishes a kind when it can, else collects what is begun, and likes to uncover new tiles.
double ShareOfWins(M3QuickPlay& play, int plays);
