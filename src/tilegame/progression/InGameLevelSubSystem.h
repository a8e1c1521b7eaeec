#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// The player's way through the levels: which one comes next.
class InGameLevelSubSystem : public GlobalSystem<InGameLevelSubSystem> {
public:
    void Init() { Pending("InGameLevelSubSystem::Init"); }
    bool ReachMaxLimit() { return Pending("InGameLevelSubSystem::ReachMaxLimit", false); }
    int GetMaxLimitLevel() { return Pending("InGameLevelSubSystem::GetMaxLimitLevel", 0); }
};
