#include "tilegame/progression/LevelDataModel.h"

#include "core/events/EventDispatcher.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"

int LevelDataModel::MaxUnlockedLevelId() const { return InGameLevelSubSystem::Instance().GetCurLevelID(); }

const HomeTileLevelConfig* LevelDataModel::CurrLevel() const {
    return M3ConfigManager::Instance().GetLevelConfig(CurrLevelID_);
}

std::shared_ptr<const M3LevelLayout> LevelDataModel::CurrLevelLayout() const {
    const HomeTileLevelConfig* level = CurrLevel();
    return level ? M3ConfigManager::Instance().GetLevelLayout(level->layout) : nullptr;
}

LevelType LevelDataModel::CurLevelType() const {
    const HomeTileLevelConfig* level = CurrLevel();
    return level ? LevelType(level->type) : LevelType::Normal;
}

void LevelDataModel::GameStart(bool retry) {
    Pending("LevelDataModel::LevelRuntime");
    GamePause(false);
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_LEVEL_START);
    CurLevelRunTime = 0;
}

void LevelDataModel::GamePause(bool pause) {
    auto data = std::make_shared<EventData>();
    data->Boolean = pause;
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_GAME_PAUSE, data);
}

void LevelDataModel::GameVictory() {
    GamePause(true);
    Pending("LevelDataModel::LevelResult");
    InGameLevelSubSystem::Instance().LevelComplete(CurrLevelID_);
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_GAME_VICTORY);
}

void LevelDataModel::GameResurrect() {
    GamePause(true);
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT);
}

void LevelDataModel::GameTimeUp() { Pending("LevelDataModel::GameTimeUp"); }

void LevelDataModel::GameFailed() { InGameLevelSubSystem::Instance().LevelFail(CurrLevelID_); }
