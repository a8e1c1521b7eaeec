#include "tilegame/progression/InGameLevelSubSystem.h"

#include <algorithm>

#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelOption.h"
#include "tilegame/progression/M3ConfigManager.h"

void InGameLevelSubSystem::Init() {
    Pending("InGameLevelSubSystem::Init");
    if (const auto level = LevelOption::Level()) LevelDataModel::Instance().SetLevel(*level);
}

int InGameLevelSubSystem::GetCurLevelID() const {
    const auto& levels = M3ConfigManager::Instance().Levels();
    if (levels.empty()) return 0;
    const auto won = std::ranges::find(levels, lastWon_, &HomeTileLevelConfig::id);
    return won == levels.end() || won + 1 == levels.end() ? levels.front().id : (won + 1)->id;
}

int InGameLevelSubSystem::AdjustLevelDiffculty(int levelId) const {
    const HomeTileLevelConfig* level = M3ConfigManager::Instance().GetLevelConfig(levelId);
    return level ? level->difficulty : 0;
}

void InGameLevelSubSystem::LevelComplete(int levelId) {
    lastWon_ = levelId;
    ++wins_;
}
