#pragma once

#include <cstdint>
#include <string>

class GameServer;

// The test group of a player, "globaldata_2"; empty for whoever plays as everybody does.
std::string TestGroupOf(GameServer& server, std::uint64_t player);
