#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// A character of the story.
struct StoryNpcDataJson {
    int npcid = 0;
    std::string spine_name;
};

// The tables of the story: its scenes and its characters.
class StoryDataConfigManager : public Singleton<StoryDataConfigManager> {
public:
    void InitConfigs() { Pending("StoryDataConfigManager::InitConfigs"); }
    // The character of this number, or none.
    const StoryNpcDataJson* GetNpcData(int npcid) const {
        return Pending("StoryDataConfigManager::GetNpcData", nullptr);
    }

private:
    friend class Singleton<StoryDataConfigManager>;
};
