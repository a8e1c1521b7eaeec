#pragma once

#include <vector>

#include "tilegame/board/rules/M3QuickPlay.h"

// A careful player tries the board. This player sees the open tiles only: finishes a kind when it can, else
// collects what is begun, and likes to uncover new tiles.

// The tiles that this player taps next, one after another. There has to be an open one.
std::vector<M3Item*> NextTiles(const M3Board& board, RandomSource& random);

// An order of taps that wins the board with nothing but the seats: of the first play that is won. Empty when
// this never happens, and then the board isn't worth anybody's time either.
std::vector<int> Solve(M3QuickPlay& play);

// The share of wins in so many plays.
double ShareOfWins(M3QuickPlay& play, int plays);
