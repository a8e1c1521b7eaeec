// How hard a level is for this player.

#include <cstdlib>

#include "ads/AdSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/DebugUtil.h"

int InGameLevelSubSystem::AdjustLevelDiffculty(int levelId) const {
    const HomeTileLevelConfig* level = M3ConfigManager::Instance().GetLevelConfig(levelId);
    // A level that isn't configured counts as difficulty 0.
    if (!level) return 0;
    const auto param = level->GetLowerParam(AdSubSystem::Instance().GetCurPlatformUserGroup());
    // Only the level that was played last is made easier, and only if its row has a parameter for
    // the player's group.
    if (!param || levelId != Saved().LastPlayedLevel) return level->difficulty;

    // Losses in a row count downwards: after two on this level it is -2, and Times gets 2.
    const int result = Saved().LastLevelRet;
    const int lowered = param->Lower(level->difficulty, param->Times(std::abs(result)));
    DebugUtil::Log("level {0} low difficulty from {1} to {2} due to failed {3} times", levelId,
                   level->difficulty, lowered, result);
    const int lowest = M3ConfigManager::Instance().GlobalData().LevelDiff_Lowest;
    // The global floor holds even if the level's own parameter goes below it.
    if (lowered >= lowest) return lowered;
    DebugUtil::LogError("level {0} diff low to {1}", levelId, lowered);
    return lowest;
}
