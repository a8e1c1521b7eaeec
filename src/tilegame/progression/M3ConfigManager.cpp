#include "tilegame/progression/M3ConfigManager.h"

#include <algorithm>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "tilegame/progression/formats/M3LevelLayout.h"
#include "util/DebugUtil.h"

void M3ConfigManager::InitConfigs() {
    const auto text = Resources::Read("Configs/Home/leveldata", ResourceKind::Table);
    if (!text) return DebugUtil::LogError("Load htlevel error!");
    if (text->empty()) return DebugUtil::LogError("Load htlevel str error!");

    LevelTable table = Json::Read<LevelTable>(*text, {.textIsNumber = true});
    global_ = table.global.empty() ? LevelGlobalJson() : table.global.front();
    levels_ = std::move(table.level_config);
}

const HomeTileLevelConfig* M3ConfigManager::GetLevelConfig(int levelId) const {
    const auto found = std::ranges::find(levels_, levelId, &HomeTileLevelConfig::id);
    if (found != levels_.end()) return &*found;
    DebugUtil::LogError("Can't find m3 level {0}", levelId);
    return nullptr;
}

std::shared_ptr<const M3LevelLayout> M3ConfigManager::GetLevelLayout(int number) {
    if (const auto known = layouts_.find(number); known != layouts_.end()) return known->second;
    const auto text = Resources::Read(fmt::format("Configs/LevelLayout/{}", number), ResourceKind::Table);
    std::string fault = "there is no such layout";
    if (text && !text->empty()) {
        try {
            auto layout = std::make_shared<const M3LevelLayout>(Json::Read<M3LevelLayout>(*text));
            fault = layout->Fault();
            if (fault.empty()) return layouts_[number] = layout;
        } catch (const JsonError& error) {
            fault = error.what();
        }
    }
    DebugUtil::LogError("Can't use layout {0}: {1}", number, fault);
    return nullptr;
}
