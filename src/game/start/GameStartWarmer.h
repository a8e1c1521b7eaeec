#pragma once

#include "framework/SubSystem.h"

// Starts last: notes when this player's very first run was, and begins the way through Loading to the title.
class GameStartWarmer : public SubSystem, public IStart {
public:
    void Start() override;
};
