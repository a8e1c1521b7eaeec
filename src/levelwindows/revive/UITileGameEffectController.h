#pragma once

#include "levelwindows/LevelWindow.h"

// Bought time flies to the clock; it counts from the moment when this window has gone.
class UITileGameEffectController : public LevelWindow {
public:
    // Without a clock to fly to it is there at once.
    void FlyClock(const SceneObject* clock);

private:
    void PrivateAwake() override;
    // The back key can't hurry it.
    bool OnBack() override { return true; }
    Routine LeaveAfter(float seconds);
};
