#pragma once

#include <functional>

#include "gameserver/GameServer.h"
#include "support/Saves.h"

// A game whose settings name a server of its own, and that server.
class ServerTest : public SaveTest {
protected:
    ServerTest();
    ~ServerTest() override;

    // Frames, and time for the server, until it holds. False when it doesn't within so many seconds.
    static bool Comes(const std::function<bool()>& moment, int seconds = 10);

    GameServer server{folder / "server", "a secret"};
};
