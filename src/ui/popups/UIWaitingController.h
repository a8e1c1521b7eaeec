#pragma once

#include "ui/UIWindow.h"

// Keeps the player from acting while the game waits for an answer. When none comes in time, it calls back and
// leaves, unless the callback has made it wait anew.
class UIWaitingController : public UIWindow {
public:
    // Waits so many seconds at most. One that is shown already begins anew, with this callback.
    static void Popup(float timeout, Callback<> onTimeout);

private:
    friend class WaitingHold;
    inline static int lastWait_ = 0;  // Each one has a number, and takes the place of the one before.

    void PrivateAwake() override;
    void Frame() override;

    double until_ = 0;  // By the clock of real time: the game may stand still meanwhile.
    Callback<> onTimeout_;
};
