#pragma once

#include <string>

#include "ui/UIWindow.h"

// Short texts that float up and fade, one above the other. Taps go through them.
class UIPublicTextFlyController : public UIWindowController {
public:
    // Lets a text float up: its key, or words as they stand. Ten follow each other at most.
    static void Show(const std::string& msg);
    // What the game itself says this way: nothing at present.
    static void Popup(const std::string& msg) {}

private:
    void PrivateAwake() override;
    bool OnBack() override { return false; }  // The text is only to be read.
    void OnPopup(const std::string& msg);
    Routine LateClose();

    Ref<SceneObject> template_;
    RoutineHandle lateClose_;
    int count_ = 0;
};
