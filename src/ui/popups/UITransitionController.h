#pragma once

#include <functional>

#include "engine/system/Pending.h"

// The curtain that covers a change of scene.
class UITransitionController {
public:
    // Closes the curtain; `covered` runs when nothing can be seen of the game any more.
    static void Show(std::function<void()> covered) {
        Pending("UITransitionController::Show");
        covered();
    }
    // The curtain that is up, or none.
    static UITransitionController* CurInstance() { return nullptr; }
    // Opens the curtain again; `opened` runs when it has gone.
    void TryClose(std::function<void()> opened) { Pending("UITransitionController::TryClose"); }
};
