#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The main table: global values, resources, props.
class MainDataConfigManager : public Singleton<MainDataConfigManager> {
public:
    void InitConfigs() { Pending("MainDataConfigManager::InitConfigs"); }
    // So many seconds a table of the events stays good.
    int SeverActivityDataFetchCD() { return Pending("MainDataConfigManager::SeverActivityDataFetchCD", 0); }

private:
    friend class Singleton<MainDataConfigManager>;
};
