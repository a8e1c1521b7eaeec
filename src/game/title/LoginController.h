#pragma once

#include <limits>

#include "ui/UIWindow.h"

// The title: the game's name, a heap of tiles to play with, and the button that starts the game. A new player
// finds something in his purse here, once. Whatever the login says, the way leads home: the game goes on
// without a server.
class LoginController : public UIWindowController {
public:
    // Makes the player's home ready, for whoever he is by now: his tables, what waits for him in the story
    // and the guide, his rooms.
    static void DoSomeInit();

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnAppearAnimFinished() override;
    bool OnBack() override { return false; }
    void Started() override { RunOnce(); }

    static void RunOnce();
    static void initRoomFirstTime();
    void OnClickPlayButton();
    Routine WaitForLogin();
    void OnLoginResult(bool result);
    void UpdateButtons();

    Ref<SceneObject> facebookLoginSceneObject_, otherLoginSceneObject_;
    double loginDataTime_ = -std::numeric_limits<double>::infinity();  // The last tap on play, in real time.
    RoutineHandle login_;
    bool isEntering_ = false;
};
