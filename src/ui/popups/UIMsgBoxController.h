#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"

// The box with a message and one or two answers.
class UIMsgBoxController {
public:
    // What it says, in the player's language, and which answers it takes.
    struct PopupInfo {
        std::string title, content, txtOk, txtCancel;
        bool showCancel = false, showClose = true, canBackClose = true;
        Callback<> onButtonOk, onButtonCancel;
        std::string atlasName, imgName;  // The picture of the box with a picture,
        std::string imgPath;             // or the whole path of another one.
    };
    static void Popup(const PopupInfo& info) { Pending("UIMsgBoxController::Popup"); }
};
