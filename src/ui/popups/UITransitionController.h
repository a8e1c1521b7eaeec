#pragma once

#include <string>

#include "ui/UIWindow.h"

class Canvas;

// The curtain that covers a change of scene or of room. Whoever shows it does his work once nothing can be
// seen of the game any more, and then asks it to open again. Taps are off while it is up, unless a notice
// lies above it.
//
// Whatever was given to Show and TryClose runs exactly once, whatever becomes of the curtain: a change of
// scene or the start of a level hangs on it.
class UITransitionController : public UIWindowController {
public:
    // Closes the curtain; `covered` runs when it has closed, or at once when it can't. Events have curtains
    // of their own.
    static void Show(Callback<> covered, const std::string& path = {});
    // The curtain that is up, or none.
    static UITransitionController* CurInstance();
    // Opens the curtain again; `opened` runs when it has gone.
    void TryClose(Callback<> opened);

    // A notice lies above the curtain, and can be answered; and no longer.
    void DownGradeCanvas();
    void UpGradeCanvas();
};
