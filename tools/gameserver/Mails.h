#pragma once

#include <cstdint>
#include <string>

class GameServer;

// Sends a letter to one player, as it stands in "config/server/letters.json". False when there is no such
// player, or when he has had it so many times.
bool SendLetter(GameServer& server, std::int64_t player, const std::string& kind, int most);
