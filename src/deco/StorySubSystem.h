#pragma once

#include "framework/SubSystem.h"

// Tells the story between the rooms: finds the scene that is due and plays it.
class StorySubSystem : public GlobalSystem<StorySubSystem> {};
