#pragma once

#include <string>

#include "ui/UIWindow.h"

// Invites a guest to sign in, so that he finds his progress on every device. Other windows let him sign in
// the same way: one road, with one notice when it fails.
class SaveProgressController : public UIWindowController {
public:
    // Binds the account to whoever signs in, and then calls back. When that fails, a notice says so.
    static void BindFacebook(Callback<> bound);
    static void BindApple(Callback<> bound);
    // The same from outside the home: after `prepare`, the player goes home.
    static void SignInWithFacebook(Callback<> prepare);
    static void SignInWithApple(Callback<> prepare);
    // Tells the outside service that knows where players come from.
    static void SendLoginEvent();

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void ShowReward(const std::string& button, const std::string& reward);
};
