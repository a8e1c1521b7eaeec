#pragma once

#include "ui/UIWindow.h"

// A window that a level opens. It leads on: whoever opens it says what follows, and that runs once, also when
// there is no such window.
class LevelWindow : public UIWindowController {
public:
    // What follows when the window has left; set by whoever opens it, after the open.
    Callback<> CloseHandler;

    // Opens the window of this path and lets something follow it. Where none comes, that runs in the next
    // frame, as if the player had closed it at once.
    static UIWindow* OpenThen(const std::string& path, Callback<> next);

protected:
    // The back key does what the way out of the window does.
    bool OnBack() override;
    virtual void OnCloseClick() { Leave(); }

    // Closes the window for good; then what follows runs, in place of CloseHandler where it is given.
    void Leave() { Leave(CloseHandler); }
    void Leave(Callback<> next, bool fast = false) { CloseWindowWithinUIMgr(true, std::move(next), fast); }

    // Decides which ways to go on there are now.
    virtual void ShowButtons() {}
    // Shows the button for a video while there is one; false when there never was. If it goes, a word keeps
    // its place until it is back, for the next tap would pay a price that came up there.
    bool ShowVideoButton(const std::string& placement, const char* button, const char* word);

private:
    RoutineHandle looking_;  // Whether the video is back.
    bool hadVideo_ = false;
};
