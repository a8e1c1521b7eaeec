/*
 * Opens the UIGameFTE window if the current level's ID is 1; otherwise does nothing.
 */
#include "tilegame/progression/LevelDataModel.h"

#include "ui/UIManager.h"
#include "ui/UINameConst.h"

void LevelDataModel::CheckFTE() const {
    if (CurrLevelID_ == 1) UIManager::Instance().OpenWindow(UINameConst::UIGameFTE);
}
