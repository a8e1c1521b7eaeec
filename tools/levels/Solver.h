#pragma once

#include <vector>

#include "M3QuickPlay.h"

// Somebody tries the board. He sees the open tiles only, and finishes a kind when he can. Else he collects
// what is begun, and likes to uncover new tiles.
struct LevelPlayer {
    double slips = 0;   // The share of tiles that he taps without looking.
    bool digs = false;  // He uncovers first, and looks for pairs afterwards.
};

// Those whom the levels are made for. The bot plays the whole game as one of them.
inline constexpr LevelPlayer GoodPlayer{}, AveragePlayer{.slips = 0.1}, WeakPlayer{.slips = 0.2};

// The tiles that such a player would tap next, one after another. There has to be an open one.
std::vector<M3Item*> NextTiles(const M3Board& board, RandomSource& random, bool digs = false);

// An order of taps that wins the board with nothing but the seats: of the first play that is won. Empty when
// this never happens, and then the board isn't worth anybody's time either.
std::vector<int> Solve(M3QuickPlay& play);

// The share of wins in so many plays.
double ShareOfWins(M3QuickPlay& play, const LevelPlayer& player, int plays);
