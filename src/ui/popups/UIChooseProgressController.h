#pragma once

#include "engine/system/Pending.h"

// The window in which the player chooses between the progress on his device and the server's.
class UIChooseProgressController {
public:
    static bool IsOpenWindow() { return Pending("UIChooseProgressController::IsOpenWindow", false); }
};
