#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The documents with which the makers change the game for a player from afar.
class ConfigHubManager : public Singleton<ConfigHubManager> {
public:
    void OnLoginSuccess() { Pending("ConfigHubManager::OnLoginSuccess"); }

private:
    friend class Singleton<ConfigHubManager>;
};
