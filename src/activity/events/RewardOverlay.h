#pragma once

#include "ui/UIWindow.h"

class WinRewardWindow;

// What an event shows over the reward of a won level. It lets all taps through, and goes with the reward. Its
// template has nothing that catches touches but its own buttons.
class RewardOverlay : public UIWindowController {
public:
    // Lets the player leave the reward. Each overlay runs it once, when he has seen enough.
    Callback<> CloseHandler;

    // Opens the event's window "ValentineDay/UI..." over the reward that is open; false when there is none.
    static bool Show(const std::string& path, Callback<> enable);

protected:
    void OnOpenWindow(const Args& objs) override;
    bool OnBack() override { return false; }
    // The reward below, while it is open.
    static WinRewardWindow* Reward();

private:
    Routine GoWithReward();
};
