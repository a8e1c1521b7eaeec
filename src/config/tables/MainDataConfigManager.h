#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The main table: global values, resources, props.
class MainDataConfigManager : public Singleton<MainDataConfigManager> {
public:
    void InitConfigs() { Pending("MainDataConfigManager::InitConfigs"); }

private:
    friend class Singleton<MainDataConfigManager>;
};
