#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// The player's login with the game's server.
class AccountManager : public Manager<AccountManager> {
public:
    bool HasLogin() { return Pending("AccountManager::HasLogin", false); }
};
