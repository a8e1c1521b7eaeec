/*
 * Reads the story tables into a full list, a list for the old home and a map of people, and
 * answers lookups from them. GetAllStoryData picks the list at each call, so a change of
 * UseOldHomeData takes effect without reading again. InitConfigs has to run before anything can be
 * found.
 */
#include "deco/story/StoryDataConfigManager.h"

#include <set>

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

// Rooms that the old home has in a form of its own.
static constexpr int lastOldRoom = 11;

static std::vector<StoryDataConfig> LinesOf(const StoryTable& table) {
    return {table.story.begin(), table.story.end()};
}

void StoryDataConfigManager::InitConfigs() {
    const auto table = Tables::Read<StoryTable>(PathManager::StoryDataConfigPath);
    // If the main table can't be read, the data from before stays.
    if (!table) return;
    AllStoryConfigs_ = LinesOf(*table);
    m_NpcData_.clear();
    for (const StoryNpcDataJson& npc : table->npc) m_NpcData_.emplace(npc.npcid, npc);

    oldStories_ = LinesOf(Tables::Read<StoryTable>(StoryTable::OldPath()).value_or(StoryTable()));
    std::set<int> oldRooms;
    for (const StoryDataConfig& line : oldStories_) oldRooms.insert(line.storyRoomRes);
    for (const StoryDataConfig& line : AllStoryConfigs_) {
        const bool isOldRoom = line.storyRoom >= 1 && line.storyRoom <= lastOldRoom;
        // A new line joins the old list only if its room number is outside 1 to 11 and no old line
        // uses its storyRoomRes: room 12 can be added, room 5 never.
        if (!isOldRoom && !oldRooms.contains(line.storyRoomRes)) oldStories_.push_back(line);
    }
}

const std::vector<StoryDataConfig>& StoryDataConfigManager::GetAllStoryData() const {
    return AdSubSystem::UseOldHomeData() ? oldStories_ : AllStoryConfigs_;
}

const StoryDataConfig* StoryDataConfigManager::GetStoryDataConfig(int id) const {
    const StoryDataConfig* line = FindRow(GetAllStoryData(), id);
    // A line left out of the old list can still be found by its number.
    if (!line) line = FindRow(AllStoryConfigs_, id);
    if (!line) DebugUtil::LogError("Can't get story config data {0}", id);
    return line;
}

StoryDataConfig StoryDataConfigManager::GetLastOf(const StoryDataConfig& line) const {
    const StoryDataConfig* last = &line;
    // Stops at a next_id of 0 or less, or at an unknown line. The chain must not lead back to
    // itself, or the loop would never end.
    while (const StoryDataConfig* next = last->next_id > 0 ? GetStoryDataConfig(last->next_id) : nullptr)
        last = next;
    return *last;
}

const StoryNpcDataJson* StoryDataConfigManager::GetNpcData(int npcid) const {
    const auto npc = m_NpcData_.find(npcid);
    if (npc != m_NpcData_.end()) return &npc->second;
    DebugUtil::LogError("Can't get story npc {0}", npcid);
    return nullptr;
}
