#pragma once

#include <functional>

// Lets a game live in a process of its own, kills it at any moment, and looks at what it has left: again and
// again, until something is wrong. Each of four players takes his share of KILLS=10000, else of 32.
void KillGames(int player, const std::function<void()>& live, const std::function<void()>& check);
