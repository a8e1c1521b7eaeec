#pragma once

#include "config/localization/LocalizationManager.h"
#include "framework/SubSystem.h"
#include "network/account/AccountManager.h"

// Starts the player's account, and the game's language with it: his progress says which one he has chosen.
class AccountSubSystem : public SubSystem, public IInitable {
public:
    void Init() override {
        AccountManager::Instance();
        LocalizationManager::Instance().MatchLanguage();
    }
    void Release() override {}
};
