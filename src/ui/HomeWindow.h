#pragma once

#include "ui/UIWindow.h"

// A window at home that needs the whole screen: the main screen and the bubbles make room for it.
class HomeWindow : public UIWindowController {
protected:
    // Asked when it has opened.
    virtual bool NeedsRoom() const { return true; }

private:
    void AfterOpen() override;
    void AfterClose() override;
};
