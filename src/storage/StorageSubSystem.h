#pragma once

#include "framework/SubSystem.h"

// Brings the player's progress back before anybody else asks for it.
class StorageSubSystem : public SubSystem, public IInitable {
public:
    void Init() override;
    void Release() override {}
};
