// How hard a level is for this player.

#include <cstdlib>
#include <stdexcept>

#include "ads/AdSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/DebugUtil.h"

static std::optional<DiffLowParam> GetLowParam(const HomeTileLevelConfig& level) {
    try {
        return level.GetLowerParam(AdSubSystem::Instance().GetCurPlatformUserGroup());
    } catch (const std::invalid_argument& error) {
        DebugUtil::LogError("level {0}: {1}", level.id, error.what());
        return {};
    }
}

int InGameLevelSubSystem::AdjustLevelDiffculty(int levelId) const {
    const HomeTileLevelConfig* level = M3ConfigManager::Instance().GetLevelConfig(levelId);
    if (!level) return 0;
    const auto param = GetLowParam(*level);
    if (!param || levelId != Saved().LastPlayedLevel) return level->difficulty;

    const int result = Saved().LastLevelRet;
    const int lowered = param->Lower(level->difficulty, param->Times(std::abs(result)));
    DebugUtil::Log("level {0} low difficulty from {1} to {2} due to failed {3} times", levelId,
                   level->difficulty, lowered, result);
    const int lowest = M3ConfigManager::Instance().GlobalData().LevelDiff_Lowest;
    if (lowered >= lowest) return lowered;
    DebugUtil::LogError("level {0} diff low to {1}", levelId, lowered);
    return lowest;
}
