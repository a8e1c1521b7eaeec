#pragma once

#include "levelwindows/LevelWindow.h"

// Whether the player really wants to leave the level, and what that costs him. Opened with `true`, it ends
// the game as well: he has closed its window.
class LeaveQuestion : public LevelWindow {
public:
    // The window that asks in the level being played. With a chest there is more to lose.
    static const char* Path();
    static bool IsOpen();

protected:
    void OnOpenWindow(const Args& objs) override;
    // The level counts as lost, and the player goes home, or leaves the game.
    void LeaveLevel(const char* interstitial);

private:
    bool endsGame_ = false;
};
