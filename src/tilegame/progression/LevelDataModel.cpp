/*
 * Keeps which level is played and what for, and looks up its row and layout afresh by id at each
 * call. SetLevel comes first, as the other lookups of the current level rest on its ids. A missing
 * row passes through as null, or as a normal level type.
 */
#include "tilegame/progression/LevelDataModel.h"

#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"

void LevelDataModel::SetLevel(int levelId, ActivityType event, ChallengeType challenge) {
    CurrLevelID_ = levelId;
    LevelActivityType = event;
    LevelChallengeType = challenge;
    // Needs the new CurrLevelID_, so it can't move above that assignment. LevelTrainDayIndex and
    // LevelSubParam aren't touched here.
    const HomeTileLevelConfig* level = CurrLevel();
    const int firstGroup = level ? level->firstStageLevelGroup : 0;
    // Stored rather than asked for again, so retries get the same first board; 0 makes HasPhase1
    // false.
    m_Phase1LevelID_ = firstGroup > 0 ? InGameLevelSubSystem::Instance().GetNextPhase1Level(firstGroup) : 0;
}

int LevelDataModel::MaxUnlockedLevelId() const { return InGameLevelSubSystem::Instance().GetCurLevelID(); }

static std::shared_ptr<const M3LevelLayout> LayoutOf(const HomeTileLevelConfig* level) {
    return level ? M3ConfigManager::Instance().GetLevelLayout(level->layout) : nullptr;
}

const HomeTileLevelConfig* LevelDataModel::CurrLevel() const {
    return M3ConfigManager::Instance().GetLevelConfig(CurrLevelID_);
}

std::shared_ptr<const M3LevelLayout> LevelDataModel::CurrLevelLayout() const { return LayoutOf(CurrLevel()); }

LevelType LevelDataModel::CurLevelType() const {
    const HomeTileLevelConfig* level = CurrLevel();
    return level ? LevelType(level->type) : LevelType::Normal;
}

const HomeTileLevelConfig* LevelDataModel::Phase1Level() const {
    return HasPhase1() ? M3ConfigManager::Instance().GetLevelConfig(m_Phase1LevelID_) : nullptr;
}

std::shared_ptr<const M3LevelLayout> LevelDataModel::Phase1Layout() const { return LayoutOf(Phase1Level()); }
