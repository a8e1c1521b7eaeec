/*
 * Shows one notice at a time and passes the player's answer to its callback. Show fills the window
 * through SetData or, while another notice waits for an answer, leaves the data to ShowAfterwards,
 * which tries again after the closing. A callback may itself call Show: isAnswering_ lets that
 * through at once, and told_ tells Answer that the window has something new to say and must stay.
 */
#include "ui/popups/NoticeController.h"

#include "config/localization/LocalizationManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/ui/Touch.h"
#include "framework/RoutineManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(NoticeController);

constexpr const char* okButton = "Root/ButtonObject/RetryButton";
constexpr const char* cancelButton = "Root/ButtonObject/MapButton";

}  // namespace

// A question that can't be asked is answered with "no", so that nobody waits for ever.
void NoticeController::Show(const NoticeUIData& data) {
    if (IsOpen() && !shown_->isAnswering_)
        return (void)RoutineManager::Instance().StartRoutine(ShowAfterwards(data));
    auto* window = UIManager::Instance().OpenHomeWindow<NoticeController>(UINameConst::UINotice);
    // News is read before it is closed. A question may be the player's own, such as whether to leave.
    if (!data.HasCancelButton || data.IsLockSystemBack) Touch::LetLook();
    if (window) return window->SetData(data);
    // Called a frame later, so the caller isn't called back from within Show.
    TimeScheduler::NextFrame(data.CancelCallback);
}

// Takes the data by value, since the routine goes on when the caller's object may be gone.
Routine NoticeController::ShowAfterwards(NoticeUIData data) {
    co_await While(IsOpen);
    Touch::LetLook();
    // Of several that wait, the first to get here opens the window; Show then sends the others
    // back to waiting.
    Show(data);
}

void NoticeController::PrivateAwake() {
    shown_ = this;
    BindWayOut("Root/ButtonClose", Bound(this, &NoticeController::OnClickCancelButton));
    BindWayOut(cancelButton, Bound(this, &NoticeController::OnClickCancelButton));
    BindWayOut(okButton, Bound(this, &NoticeController::OnClickOKButton));
}

bool NoticeController::OnBack() { return data_.IsLockSystemBack || UIWindow::OnBack(); }

void NoticeController::OnOpenWindow(const Args&) {
    if (auto* curtain = UITransitionController::CurInstance()) curtain->DownGradeCanvas();
}

void NoticeController::OnCloseWindow(bool) {
    if (auto* curtain = UITransitionController::CurInstance()) curtain->UpGradeCanvas();
}

void NoticeController::SetData(const NoticeUIData& data) {
    data_ = data;
    ++told_;
    ReloadUi();
}

void NoticeController::ReloadUi() {
    const auto& texts = LocalizationManager::Instance();
    if (!data_.TitleText.empty()) SetText("Root/TitleText", texts.GetLocalizedString(data_.TitleText));
    SetText("Root/Text", data_.DescString);
    SetText(std::string(okButton) + "/Text",
            data_.OKButtonText.value_or(texts.GetLocalizedString("&key.UI_button_ok")));
    SetText(std::string(cancelButton) + "/Text",
            data_.CancelButtonText.value_or(texts.GetLocalizedString("&key.UI_button_no")));
    CommonUtils::SetVisible(GetItem(cancelButton), data_.HasCancelButton);
    CommonUtils::SetVisible(GetItem("Root/ButtonClose"), data_.HasCloseButton);
}

void NoticeController::Answer(const Callback<>& callback) {
    const int answered = told_;
    isAnswering_ = true;
    // Runs a copy, since callback refers into data_, which SetData overwrites when the callback
    // shows another notice.
    Guarded([answer = callback] { answer(); });
    isAnswering_ = false;
    // While the first notice is answered told_ is 1; if the callback shows another it becomes 2,
    // and the window stays open.
    if (answered == told_) CloseWindowWithinUIMgr(true);
}

void CommonUtils::OpenCommonConfirmWindow(const NoticeUIData& notice) { NoticeController::Show(notice); }
