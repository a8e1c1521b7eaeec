#pragma once

#include <string>

#include "ui/UIWindow.h"

// The window in which the local social network asks who the player is. He chooses one of its members, or
// leaves.
class UISignInController : public UIWindowController {
public:
    // Opens it, over whatever there is. The answer is a member's id, or empty when he has left. False when it
    // can't open.
    static bool Ask(Callback<const std::string&> answered);

private:
    void PrivateAwake() override;
    void OnCloseWindow(bool destroy) override;
    void Leave(const std::string& id);

    Callback<const std::string&> answered_;
};
