#pragma once

#include "ui/popups/UIMsgBoxController.h"

// The message box for what is worth a picture and a title, such as a lack of coins.
class UIMsgBoxWithTextureController : public UIMsgBoxController {
public:
    static void Popup(const PopupInfo& info);

private:
    void PrivateAwake() override;
};
