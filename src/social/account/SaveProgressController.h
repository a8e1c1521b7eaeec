#pragma once

#include <string>

#include "ui/UIWindow.h"

// Lets a guest sign in from any window, so that he finds his progress on every device: one road, with one
// notice when it fails. It is a window with that invitation itself, which nothing opens.
class SaveProgressController : public UIWindowController {
public:
    // Binds the account to whoever signs in, and then calls back. When that fails, a notice says so.
    static void BindFacebook(UIWindow& window, Callback<> bound);
    // Signs the player in from outside the home: after `prepare`, he goes there.
    static void SignInWithFacebook(UIWindow& window, Callback<> prepare);
    static void SignInWithApple(UIWindow& window, Callback<> prepare);
    // Whether the player has just signed in and waits for what comes of it.
    static bool IsAwaited();
    // Tells the outside service that knows where players come from.
    static void SendLoginEvent();

private:
    // ---- Spare: the game does without these ----

    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void ShowReward(const std::string& button, const std::string& reward);
};
