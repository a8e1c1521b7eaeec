/*
 * Opens a box with the caller's words and turns its buttons into one of two callbacks. Popup fills
 * a box at once when none is open, and otherwise leaves the request to a routine that calls Popup
 * again later. The close and cancel buttons both end in onButtonCancel_, which also answers when
 * no box can be opened.
 */
#include "ui/popups/UIMsgBoxController.h"

#include "engine/ui/Touch.h"
#include "framework/RoutineManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIMsgBoxController);

constexpr const char* closeButton = "GeneralPopupContent/Top/Btnclose";
constexpr const char* okButton = "GeneralPopupContent/ButtonGroup/ButtonOK";
constexpr const char* cancelButton = "GeneralPopupContent/ButtonGroup/ButtonCancel";

bool IsOpen() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox); }

// Takes the info by value: the caller's own may be gone by the time the routine goes on.
Routine PopupAfterwards(UIMsgBoxController::PopupInfo info) {
    co_await While(IsOpen);
    Touch::LetLook();
    // Popup checks again for an open box, so when several have waited, those that come too late go
    // back to waiting.
    UIMsgBoxController::Popup(info);
}

}  // namespace

void UIMsgBoxController::Popup(const PopupInfo& info) {
    if (IsOpen()) return (void)RoutineManager::Instance().StartRoutine(PopupAfterwards(info));
    auto* box = UIManager::Instance().OpenHomeWindow<UIMsgBoxController>(UINameConst::UIMsgBox);
    if (!box) return info.onButtonCancel();  // Somebody waits for an answer.
    box->SetAnswers(info, closeButton);
    box->SetText("GeneralPopupContent/Text", info.content);
    box->SetText(std::string(okButton) + "/Text", info.txtOk);
    box->SetText(std::string(cancelButton) + "/Text", info.txtCancel);
    CommonUtils::SetVisible(box->GetItem(cancelButton), info.showCancel);
}

void UIMsgBoxController::PrivateAwake() {
    BindWayOut(closeButton, Bound(this, &UIMsgBoxController::BtnClose_Click));
    BindWayOut(cancelButton, Bound(this, &UIMsgBoxController::BtnClose_Click));
    BindWayOut(okButton, Bound(this, &UIMsgBoxController::BtnSure_Click));
}

// The path is handed in because the close button has a different place in each of the two boxes.
void UIMsgBoxController::SetAnswers(const PopupInfo& info, const char* closeButton) {
    onButtonOk_ = info.onButtonOk;
    onButtonCancel_ = info.onButtonCancel;
    canBackClose_ = info.canBackClose;
    CommonUtils::SetVisible(GetItem(closeButton), info.showClose);
}

// The callback is a copy, so closing the box can't take it away before the call.
void UIMsgBoxController::Answer(Callback<> callback) {
    CloseWindowWithinUIMgr(true);
    callback();
}

bool UIMsgBoxController::OnBack() { return !canBackClose_ || UIWindow::OnBack(); }
