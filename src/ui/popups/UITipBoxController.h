#pragma once

#include <string>

#include "ui/UIWindow.h"

// A bubble beside the finger that explains what was touched. A finger beside it takes it away, and still does
// what it came for.
class UITipBoxController : public UIWindowController {
public:
    static void Show(const std::string& msg, Callback<> closeCallback = {});

    // ---- Spare: the game does without these ----

    // Says something else, at a place of another object.
    void ShowTipMsg(const std::string& msg, const SceneObject& node, float offsetX = 0, float offsetY = 0);

private:
    void PrivateAwake() override;
    void Frame() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override { closeCallback_(); }
    void PutAt(Vec3 place);

    Callback<> closeCallback_;
    bool isLeft_ = false;  // A finger has come down beside it.
};
