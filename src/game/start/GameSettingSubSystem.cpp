/*
 * Sets up the settings model and turns touch by several fingers off.
 */
#include "game/start/GameSettingSubSystem.h"

#include "engine/ui/Touch.h"
#include "ui/settings/SetModel.h"

void GameSettingSubSystem::Start() {
    SetModel::Instance().Init();
    Touch::SetManyFingers(false);
}
