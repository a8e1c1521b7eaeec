#pragma once

#include "framework/SubSystem.h"

// Knows the objects that take part in the play.
class GameplayInfoManager : public GlobalSystem<GameplayInfoManager> {
};
