/*
 * Gathers the causes that stop a level; any one of the four is enough.
 */
#include "scenes/SceneStates.h"
#include "scenes/Attention.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelPauseHold.h"

bool SceneFsmTileGame::Pause() const {
    return m_IsPause_ || LevelPauseHold::IsAnyHeld() || Attention::IsCovered() ||
           LevelDataModel::Instance().IsOver();
}
