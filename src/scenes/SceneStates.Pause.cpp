#include "scenes/SceneStates.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelPauseHold.h"

bool SceneFsmTileGame::Pause() const {
    return m_IsPause_ || LevelPauseHold::IsAnyHeld() || LevelDataModel::Instance().IsOver();
}
