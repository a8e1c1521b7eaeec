/*
 * Init only hands its own name to Pending, and Release does nothing.
 */
#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Starts the player's account.
class AccountSubSystem : public SubSystem, public IInitable {
public:
    void Init() override { Pending("AccountSubSystem::Init"); }
    void Release() override {}
};
