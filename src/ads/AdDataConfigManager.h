#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The tables behind advertising: placements, limits and rewards.
class AdDataConfigManager : public Singleton<AdDataConfigManager> {
public:
    void InitConfigs() { Pending("AdDataConfigManager::InitConfigs"); }

private:
    friend class Singleton<AdDataConfigManager>;
};
