#pragma once

#include "ui/UIWindow.h"

// The player has all tiles of the beach, and can use them at once.
class UISummerBeachGetBigRewardController : public UIWindowController {
public:
    // Shows a set; the callback runs when the window has gone, or at once when there is none.
    static void Show(int set, Callback<> closed);

private:
    void PrivateAwake() override;

    Callback<> CloseHandler;
    int TileGroupID = 0;
};
