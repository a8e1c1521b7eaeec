/*
 * Gives the program one shared object, by way of Singleton, for the guide's configuration.
 */
#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The steps of the guide.
class GuideDataConfigManager : public Singleton<GuideDataConfigManager> {
public:
    void InitConfigs() { Pending("GuideDataConfigManager::InitConfigs"); }

private:
    friend class Singleton<GuideDataConfigManager>;
};
