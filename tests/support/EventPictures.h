#pragma once

#include <string>

#include "engine/time/Routine.h"
#include "support/Gallery.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"

// Opens a window of an event, keeps its picture, and closes it.
inline Routine LookAtWindow(std::string window, std::string picture, Args arguments = {}) {
    UIManager::Instance().OpenActivityWindow(window, arguments);
    co_await RealSeconds(2.5f);
    Gallery::Take(picture);
    UIManager::Instance().CloseWindow(window, true);
    co_await RealSeconds(0.5f);
}

// The player wins his next level; the board isn't seen.
inline void WinLevel() {
    auto& level = LevelDataModel::Instance();
    level.SetLevel(level.MaxUnlockedLevelId());
    level.BeginPlay();
    level.GameVictory();
}
