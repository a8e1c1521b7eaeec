#pragma once

#include "game/start/Game.h"

// This game, with its subsystems. Their order is that of their start, their updates and their pauses.
class MyGame : public Game {
protected:
    void InitSubSystems() override;
};

// Stands in the order of the subsystems and does nothing of its own.
class RecycleSystem : public GlobalSystem<RecycleSystem> {};
