#pragma once

#include <vector>

#include "ui/UIWindow.h"

struct ResData;

// The days of a train are over, and this was left in it. All of it is the player's already. Whoever opens it
// gives the rewards, and what follows when it has gone.
class LastRewardWindow : public UIWindowController {
protected:
    void OnOpenWindow(const Args& objs) override;
    void Leave() { CloseWindowWithinUIMgr(true, closed_); }

    virtual void ShowRewards(const std::vector<ResData>& rewards) = 0;

private:
    Callback<> closed_;
};
