#pragma once

#include <cstdint>

#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "framework/Manager.h"

// The way to the game's own server.
class APIManager : public Manager<APIManager> {
public:
    // The server's time in milliseconds since 1970, UTC. Until a server has told it, the device's.
    std::int64_t GetServerTime() const { return Clock::WallTime(); }
    Program::Reachability NetworkStatus() const { return Program::Network(); }
    bool HasNetwork() const { return NetworkStatus() != Program::Reachability::None; }
};
