#pragma once

#include <string>

#include "ui/UIWindow.h"

// Tells the player something or asks him a yes-or-no question: words, and up to two answers. An answer starts
// to close the box and calls back at once, so the next box may follow from inside the callback. Any other one
// waits until this one is answered.
// UIInterface::ShowMsgBox opens it one frame later, for callers in the middle of something.
class UIMsgBoxController : public UIWindowController {
public:
    // What it says, in the player's language, and which answers it takes.
    struct PopupInfo {
        std::string title, content, txtOk, txtCancel;
        bool showCancel = false, showClose = true, canBackClose = true;
        Callback<> onButtonOk, onButtonCancel;
        std::string atlasName, imgName;  // The picture of the box with a picture,
        std::string imgPath;             // or the whole path of another one.
    };
    static void Popup(const PopupInfo& info);

protected:
    void PrivateAwake() override;
    bool OnBack() override;

    // Takes over the answers and what else both boxes have in common.
    void SetAnswers(const PopupInfo& info, const char* closeButton);
    void BtnSure_Click() { Answer(onButtonOk_); }
    void BtnClose_Click() { Answer(onButtonCancel_); }

private:
    void Answer(Callback<> callback);

    bool canBackClose_ = true;
    Callback<> onButtonOk_, onButtonCancel_;
};
