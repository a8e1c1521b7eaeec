#pragma once

#include "engine/system/Pending.h"

// The window that lies over a room and offers its furniture.
class UIDecorationMainController {
public:
    static void UpdateBubbles() { Pending("UIDecorationMainController::UpdateBubbles"); }
};
