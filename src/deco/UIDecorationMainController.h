#pragma once

#include "engine/system/Pending.h"

// The window that lies over a room and offers its furniture.
class UIDecorationMainController {
public:
    static void UpdateBubbles() { Pending("UIDecorationMainController::UpdateBubbles"); }
    static void HideAllBubbles() { Pending("UIDecorationMainController::HideAllBubbles"); }
    // Lets the player look at his room with nothing but its bubbles, and back.
    static void SetPreview(bool on) { Pending("UIDecorationMainController::SetPreview"); }
    // Puts back what he was about to choose.
    static void ResetCurrentSelectPanel() { Pending("UIDecorationMainController::ResetCurrentSelectPanel"); }
};
