#pragma once

#include "ui/popups/UIMsgBoxController.h"

// The box with a message, a title and a picture.
class UIMsgBoxWithTextureController {
public:
    static void Popup(const UIMsgBoxController::PopupInfo& info) {
        Pending("UIMsgBoxWithTextureController::Popup");
    }
};
