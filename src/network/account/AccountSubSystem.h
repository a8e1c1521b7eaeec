#pragma once

#include "config/localization/LocalizationManager.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Starts the player's account, and the game's language with it: his progress says which one he has chosen.
class AccountSubSystem : public SubSystem, public IInitable {
public:
    void Init() override {
        Pending("AccountSubSystem::Init");
        LocalizationManager::Instance().MatchLanguage();
    }
    void Release() override {}
};
