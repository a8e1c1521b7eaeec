#pragma once

#include "tilegame/progression/LevelPauseHold.h"
#include "ui/UIWindow.h"

// A window that a level opens. The level stands still from its opening to the end of its close. It leads on:
// whoever opens it says what follows, and that runs once, also when there is no such window.
class LevelWindow : public UIWindowController {
public:
    // What follows when the window has left; set by whoever opens it, after the open.
    Callback<> CloseHandler;

    // Opens the window of this path and lets something follow it. Where none comes, that runs in the next
    // frame, as if the player had closed it at once.
    static UIWindow* OpenThen(const std::string& path, Callback<> next);

protected:
    // Windows that do more call these as well.
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    // The back key does what the way out of the window does.
    bool OnBack() override;
    virtual void OnCloseClick() { Leave(); }

    // Closes the window for good; then what follows runs, in place of CloseHandler where it is given.
    void Leave() { Leave(CloseHandler); }
    void Leave(Callback<> next, bool fast = false) { CloseWindowWithinUIMgr(true, std::move(next), fast); }

private:
    LevelPauseHold pause_;
};
