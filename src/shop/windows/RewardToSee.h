#pragma once

#include "ui/UIWindow.h"

// Shows what the player has got and has already, until he taps it away: not before he has had time to see it.
class RewardToSee : public UIWindowController {
public:
    explicit RewardToSee(float seconds) : seconds_(seconds) {}

protected:
    // Runs when the player has seen it.
    Callback<> CloseCB;

private:
    void PrivateAwake() override;
    Routine LetHimLeave();

    const float seconds_;
    bool CanExit_ = false;
};
