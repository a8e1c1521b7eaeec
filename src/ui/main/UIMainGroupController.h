#pragma once

#include "engine/system/Pending.h"

// The home's main screen with its buttons.
class UIMainGroupController {
public:
    // Whether its buttons react; true once the home has been entered.
    inline static bool ButtonClickEnable = false;
    // Shows anew which buttons lead to something that the player hasn't seen.
    static void UpdateNewState() { Pending("UIMainGroupController::UpdateNewState"); }
    static void RefreshUI() { Pending("UIMainGroupController::RefreshUI"); }
    // Does what the play button does.
    static void PlayGame() { Pending("UIMainGroupController::PlayGame"); }
};
