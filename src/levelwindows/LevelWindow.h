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
    // Lets the player watch a video. What follows is his when he has, whether the window still stands or not;
    // else he may choose again. When the video comes after all, it follows unless he has left the window.
    void WatchThen(const std::string& placement, Callback<> next, bool fast = false);
    // While a video is on its way, the window's buttons do nothing: one request at a time.
    bool IsWaiting() const { return isWaiting_; }
    void SetWaiting(bool isWaiting) { isWaiting_ = isWaiting; }

private:
    bool isWaiting_ = false;
};
