#pragma once

#include "ui/UIWindow.h"

// A window at home that needs the whole screen: the main screen and the bubbles make room for it.
class HomeWindow : public UIWindowController {
public:
    // What the home does for it. StateInHome hands it in, so that windows need to know nothing of the home.
    struct Home {
        void (*makeRoom)();
        void (*comeBack)(const UIWindow& closing);
    };
    static void SetHome(const Home& home);

protected:
    // Windows that do more call these as well.
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
};
