#pragma once

#include <deque>
#include <string>

#include "activity/easter/EggPool.h"
#include "engine/objects/SceneObject.h"
#include "ui/UIWindow.h"

class ActivityEaster2022;

// The player smashes his eggs, three at a time and then one by one, and sees what is in them. A tap anywhere
// leads on, and a heap of eggs has a button that opens all of them. What he finds is his in the call of the
// tap that smashes the eggs.
class UIEasterSmashEggController : public UIWindowController {
public:
    // The callback runs when all eggs are smashed. False when there is no such window.
    static bool Show(Callback<> closed);

    // The player's tap, by the hand of the guide.
    void GuideClick(const std::string& text) { Tap(); }
    // Called by the animations: the eggs hop, and open.
    void EggsHop();
    void EggsOpen();
    METHODS(UIEasterSmashEggController, GuideClick, EggsHop, EggsOpen)

private:
    enum class ClickState { None, WaitSmash, WaitReward };

    void PrivateAwake() override;
    void OnAppearAnimFinished() override;

    void Tap();
    void TapAll();
    Routine Begin();
    Routine Smash();
    void ShowNext();
    void ShowLittleThings();
    void ShowReward(const Easter2022EggReward& reward);
    void Leave();
    float PlayState(const char* state);
    void Show(const char* part, bool isShown);

    Ref<ActivityEaster2022> event_;
    Callback<> CloseHandler;
    ClickState state_ = ClickState::None;
    bool isBig_ = false;
    bool isAll_ = false;                       // He opens all eggs at once.
    std::deque<Easter2022EggReward> rewards_;  // What the player hasn't seen yet.
    Ref<SceneObject> shown_;
    bool hasLesson_ = false;  // The player smashes his first eggs.
};
