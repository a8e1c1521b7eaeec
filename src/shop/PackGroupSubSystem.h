#pragma once

#include "framework/SubSystem.h"

// Timed offers of several goods together.
class PackGroupSubSystem : public GlobalSystem<PackGroupSubSystem> {
};
