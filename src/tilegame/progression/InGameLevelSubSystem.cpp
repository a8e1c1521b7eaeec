#include "tilegame/progression/InGameLevelSubSystem.h"

#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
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
    const auto saved = StorageManager::Instance().GetStorage<StorageM3Game>();
    return levels[std::size_t(saved ? saved->MainLevelCount.Get() : 0) % levels.size()].id;
}

int InGameLevelSubSystem::GetPassedLevelCount() const {
    const auto saved = StorageManager::Instance().GetStorage<StorageM3Game>();
    return saved ? saved->PlayedLevelCount.Get() : 0;
}

int InGameLevelSubSystem::AdjustLevelDiffculty(int levelId) const {
    const HomeTileLevelConfig* level = M3ConfigManager::Instance().GetLevelConfig(levelId);
    return level ? level->difficulty : 0;
}

void InGameLevelSubSystem::LevelComplete(int levelId) {
    const auto saved = StorageManager::Instance().GetStorage<StorageM3Game>();
    if (!saved) return;
    saved->MainLevelCount += 1;
    saved->PlayedLevelCount += 1;
    saved->PlayedLevelIDs.Add(levelId);
}
