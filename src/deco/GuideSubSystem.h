#pragma once

#include "framework/SubSystem.h"

// Leads a new player by the hand, one step at a time.
class GuideSubSystem : public GlobalSystem<GuideSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {}
};
