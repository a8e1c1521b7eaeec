#pragma once

#include "ui/UIWindow.h"

// A window at home that needs the whole screen: the main screen and the bubbles make room for it.
class HomeWindow : public UIWindowController {
protected:
    // Windows that do more call these as well.
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    // Closes it for what the player wants to see next. The home doesn't go on with its own news.
    void LeaveThen(Callback<> next);

    bool isPopUp_ = false;  // It has come up by itself: when it closes, the home goes on.
};
