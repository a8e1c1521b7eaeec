#pragma once

#include "framework/SubSystem.h"

// Applies the player's settings. Only levels take several fingers at once.
class GameSettingSubSystem : public GlobalSystem<GameSettingSubSystem>, public IStart {
public:
    void Start() override;
};
