#pragma once

#include <string>

#include "ui/UIWindow.h"

// Tells a player without a network that there is more to download. The home's buttons make room for it.
class UINoInternetHintController : public UIWindowController {
public:
    // None when it doesn't come.
    static UINoInternetHintController* Show(const std::string& title, const std::string& content);
    void SetContent(const std::string& title, const std::string& content);

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
};
