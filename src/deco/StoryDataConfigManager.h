#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The tables of the story: its scenes and its characters.
class StoryDataConfigManager : public Singleton<StoryDataConfigManager> {
public:
    void InitConfigs() { Pending("StoryDataConfigManager::InitConfigs"); }

private:
    friend class Singleton<StoryDataConfigManager>;
};
