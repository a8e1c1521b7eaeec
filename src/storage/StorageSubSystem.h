#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Reads the player's saved progress at the start of the program.
class StorageSubSystem : public SubSystem, public IInitable {
public:
    void Init() override { Pending("StorageSubSystem::Init"); }
    void Release() override {}
};
