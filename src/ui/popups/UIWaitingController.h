#pragma once

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"

// Keeps the player from acting while the game waits for an answer.
class UIWaitingController {
public:
    // Waits so many seconds at most; then it closes and calls back.
    static void Popup(float timeout, Callback<> onTimeout) { Pending("UIWaitingController::Popup"); }
};
