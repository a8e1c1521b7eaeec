#pragma once

#include <string>

#include "ui/UIWindow.h"

// Short texts that float up and fade, one above the other.
class UIPublicTextFlyController : public UIWindowController {
public:
    // The game says nothing this way at present.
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
