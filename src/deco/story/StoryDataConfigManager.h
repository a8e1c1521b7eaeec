#pragma once

#include <map>
#include <vector>

#include "deco/story/formats/StoryTable.h"
#include "framework/Singleton.h"

// The scenes of the story, line by line, and who speaks in them. Players who still have the old rooms have
// the scenes of those, and the new ones of rooms that the old home doesn't know. Pointers are good until the
// tables are read again.
class StoryDataConfigManager : public Singleton<StoryDataConfigManager> {
public:
    void InitConfigs();

    // Every line that this player may come to, in the order of the table.
    const std::vector<StoryDataConfig>& GetAllStoryData() const;
    // A line by its number; none, with an error line, when it is unknown.
    const StoryDataConfig* GetStoryDataConfig(int id) const;
    // The last line of the scene that this one belongs to.
    StoryDataConfig GetLastOf(const StoryDataConfig& line) const;
    // The person of this number; none, with an error line, when it is unknown.
    const StoryNpcDataJson* GetNpcData(int npcid) const;

private:
    friend class Singleton<StoryDataConfigManager>;

    std::vector<StoryDataConfig> AllStoryConfigs_, oldStories_;
    std::map<int, StoryNpcDataJson> m_NpcData_;
};
