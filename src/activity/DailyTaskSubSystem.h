#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// The small tasks of each day and what they give.
class DailyTaskSubSystem : public GlobalSystem<DailyTaskSubSystem> {
public:
    void Init() { Pending("DailyTaskSubSystem::Init"); }
};
