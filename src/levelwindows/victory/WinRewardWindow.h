#pragma once

#include "levelwindows/LevelWindow.h"

// The last window after a won level. It shows what the level has brought; from there the player goes on to
// the next level at any time, or home once he has seen everything. A video may bring the coins a second time.
class WinRewardWindow : public LevelWindow {
public:
    // For events with a video of their own, which brings the coins a second time.
    int Coins() const { return coins_; }
    void ShowDoubled() { ShowDoubled(coins_); }

protected:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseClick() override;

    // The coins that are shown. A video doubles them, and they are shown again at home.
    int coins_ = 0;
    // All has been shown: offers the video, and then lets the player leave.
    void Finish();
    // The object that tells the player that he may leave.
    virtual const char* LeaveHint() const = 0;
    // The video has brought so many coins more.
    virtual void ShowDoubled(int coins) = 0;

private:
    void OnPlayNext();
    void GoHome();
    void OnDouble();
    void PlaceButtons(const char* state);
    Routine EnableLater();
    void Enable();

    bool offersVideo_ = false;
    bool canLeave_ = false;
    bool isVideoAsked_ = false;
};
