#pragma once

#include "engine/system/Pending.h"

// The home's main screen with its buttons.
class UIMainGroupController {
public:
    // Whether its buttons react; true once the home has been entered.
    inline static bool ButtonClickEnable = false;
    static void RefreshUI() { Pending("UIMainGroupController::RefreshUI"); }
};
