#pragma once

#include <optional>
#include <string>

#include "ui/UIWindow.h"

// What a notice says, and which answers it takes. The words are in the player's language already; only the
// title is a key.
struct NoticeUIData {
    std::string TitleText;
    std::string DescString;
    std::optional<std::string> OKButtonText;  // "OK" unless it is given.
    Callback<> OKCallback;
    bool HasCancelButton = false;
    std::optional<std::string> CancelButtonText;  // "No" unless it is given.
    Callback<> CancelCallback;                    // For the close button, too.
    bool HasCloseButton = true;
    bool IsLockSystemBack = false;    // The notice has to be answered: the back key does nothing meanwhile.
    bool IsHighSortingOrder = false;  // Changes nothing: each notice lies above all other windows.
};

// Asks or tells the player something that can't wait, even over a curtain, and before anything is installed.
// CommonUtils::OpenCommonConfirmWindow opens it. An answer calls back first; then the notice leaves, unless
// the callback has given it something new to say. No other one takes its place: the next waits until this one
// is answered.
class NoticeController : public UIWindowController {
public:
    static void Show(const NoticeUIData& data);
    // Whether the player has one before him.
    static bool IsOpen() { return shown_ && shown_->IsWindowOpened(); }
    // Whether a notice is there that has to be answered.
    static bool IsLockSystemBack() { return shown_ && shown_->data_.IsLockSystemBack; }

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    bool OnBack() override;

    void SetData(const NoticeUIData& data);
    static Routine ShowAfterwards(NoticeUIData data);
    void ReloadUi();
    void OnClickOKButton() { Answer(data_.OKCallback); }
    void OnClickCancelButton() { Answer(data_.CancelCallback); }
    void Answer(const Callback<>& callback);

    NoticeUIData data_;
    int told_ = 0;              // How many notices the window has shown.
    bool isAnswering_ = false;  // An answer calls back just now.
    inline static Ref<NoticeController> shown_;
};
