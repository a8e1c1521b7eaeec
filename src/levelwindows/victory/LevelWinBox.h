#pragma once

#include <vector>

#include "storage/resources/ResData.h"

// The box that a video brings after a win.
struct LevelWinBox {
    // Draws what is in it and hands it to the player. Tiles that he has no room for are left out.
    static std::vector<ResData> Open();
};
