#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The shop's tables: products, their contents, offers.
class IapDataConfigManager : public Singleton<IapDataConfigManager> {
public:
    void InitConfigs() { Pending("IapDataConfigManager::InitConfigs"); }

private:
    friend class Singleton<IapDataConfigManager>;
};
