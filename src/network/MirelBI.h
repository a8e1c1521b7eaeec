#pragma once

#include <string>

#include "protocol/BiEventNames.h"

// Tells the analytics server what the player does in the game: how far he comes, what he wins and spends, how
// his levels end, how he furnishes. Each report carries what he owns at that moment. Nobody who reports
// something is ever disturbed by it.
class MirelBI {
public:
    // What the four texts say depends on the event.
    static void SendGameEvent(BiEventRovanti::GameEventType gt, const std::string& data1 = {},
                              const std::string& data2 = {}, const std::string& data3 = {},
                              const std::string& data4 = {});
    // A step of the player's first days: told once, however often he takes it.
    static void SendFunnelGameEvent(BiEventRovanti::GameEventType gt);
};
