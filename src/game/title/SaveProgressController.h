#pragma once

#include <string>

#include "ui/UIWindow.h"

// Invites a guest to sign in, so that he finds his progress on every device. Other windows let him sign in
// the same way: one road, with one notice when it fails.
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
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void ShowReward(const std::string& button, const std::string& reward);
};
