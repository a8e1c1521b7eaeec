#pragma once

#include <string>

#include "ui/UIWindow.h"

struct Sprite;

// Tells the player that he has got something, with its picture and how much of it.
class Notice4Controller : public UIWindowController {
public:
    // Without a picture or a callback those before it stay.
    void SetData(const Sprite* iconSprite, int itemNum, const std::string& titleString,
                 Callback<> okCallback = {});

private:
    void PrivateAwake() override;
    void OnCloseWindow(bool destroy) override;
    void OnClickOKButton();

    Callback<> okCallback_;
};
