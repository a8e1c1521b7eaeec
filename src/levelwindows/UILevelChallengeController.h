#pragma once

#include "ui/UIWindow.h"

// The days of the level train. It can't be opened yet.
class UILevelChallengeController : public UIWindowController {
public:
    // It came up by itself: when it closes, the home looks for the next thing.
    bool CloseRecheck = false;
};
