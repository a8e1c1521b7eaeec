#pragma once

#include <vector>

#include "tilegame/board/rules/M3QuickPlay.h"

// Both let a careful player try the board. This player sees the open tiles only: finishes a kind when it can,
// else collects what is begun, and likes to uncover new tiles.

// An order of taps that wins the board with nothing but the seats: of the first play that is won. Empty when
// this never happens, and then the board isn't worth anybody's time either.
std::vector<int> Solve(M3QuickPlay& play);

// The share of wins in so many plays.
double ShareOfWins(M3QuickPlay& play, int plays);
