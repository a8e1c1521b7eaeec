#pragma once

#include "ui/UIWindow.h"

// The clear window that swallows taps. It is there as long as anybody holds it; new code takes a
// TouchMaskHold, and these two are for callers that pair them by hand.
class UITouchMaskController : public UIWindow {
public:
    static void ShowMask(int taps = 10);
    static void HideMask();
};
