#pragma once

#include "ui/UIWindow.h"

// A window at home that needs the whole screen: the main screen and the bubbles make room for it.
class HomeWindow : public UIWindowController {
protected:
    // Windows that do more call these as well.
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
};
