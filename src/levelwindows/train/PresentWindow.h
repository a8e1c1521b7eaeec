#pragma once

#include "levelwindows/LevelWindow.h"

struct ResData;

// What the level of a day has brought. A tap anywhere leads home.
class PresentWindow : public LevelWindow {
protected:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnAppearAnimFinished() override { canLeave_ = true; }
    void OnCloseClick() override;

    virtual void ShowPresent(const ResData& present) = 0;

private:
    bool canLeave_ = false;
};
