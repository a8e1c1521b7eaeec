#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Tells the story between the rooms: finds the scene that is due and plays it.
class StorySubSystem : public GlobalSystem<StorySubSystem> {
public:
    // Looks anew which scenes wait for what, after the tables have changed.
    void InitStoryTrigger() { Pending("StorySubSystem::InitStoryTrigger"); }
};
