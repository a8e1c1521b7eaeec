#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The tables of the levels.
class M3ConfigManager : public Singleton<M3ConfigManager> {
public:
    void InitConfigs() { Pending("M3ConfigManager::InitConfigs"); }

private:
    friend class Singleton<M3ConfigManager>;
};
