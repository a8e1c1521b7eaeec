#pragma once

#include <string>

#include "engine/time/Routine.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"

// Opens a window of an event, keeps its picture, and closes it.
inline Routine LookAtWindow(std::string window, std::string picture, Args arguments = {}) {
    UIManager::Instance().OpenActivityWindow(window, arguments);
    co_await RealSeconds(2.5f);
    Gallery::Take(picture);
    UIManager::Instance().CloseWindow(window, true);
    co_await RealSeconds(0.5f);
}
