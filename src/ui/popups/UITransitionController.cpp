#include "ui/popups/UITransitionController.h"

#include <utility>

#include "core/audio/AudioManager.h"
#include "engine/time/Animator.h"
#include "engine/ui/Canvas.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/NoticeController.h"

namespace {

REGISTER_WINDOW(UITransitionController);

// The curtains of some events, which only look different.
class UITransitionChristmasController : public UITransitionController {};
class UITransitionThanksGivingController : public UITransitionController {};
class UITransitionValentineDayController : public UITransitionController {};
REGISTER_WINDOW(UITransitionChristmasController);
REGISTER_WINDOW(UITransitionThanksGivingController);
REGISTER_WINDOW(UITransitionValentineDayController);

// Notices lie higher than this.
constexpr int orderBelowNotice = 99;

// Calls each once: whoever asks for another call meanwhile gets that one later.
void CallOnce(Signal<>& callbacks) {
    Signal<> now;
    std::swap(now, callbacks);
    now();
}

}  // namespace

void UITransitionController::Show(Callback<> covered, const std::string& path) {
    // One that is still up gives way, with all that it has promised.
    while (curInstance_) curInstance_->CloseWindowWithinUIMgr(true, {}, true);

    curInstance_ = UIManager::Instance().OpenHomeWindow<UITransitionController>(
        path.empty() ? UINameConst::UITransition : path);
    if (!curInstance_) return covered();
    UpdateTouch();
    if (NoticeController::IsOpen()) curInstance_->DownGradeCanvas();
    curInstance_->m_StartCB_.Add(std::move(covered));
    curInstance_->Play();
}

void UITransitionController::PrivateAwake() {
    m_Ani_ = Owner().Get<Animator>();
    m_Canvas_ = Owner().Get<Canvas>();
    if (m_Canvas_) m_OldLayer_ = m_Canvas_->order;
}

void UITransitionController::OnOpenWindow(const Args&) {
    Velmora::AudioManager::Instance().StopAllMusic();
    Velmora::AudioManager::Instance().StopAllSound();
}

// ---- Its two states, whose steps come also when their events are missing ----

void UITransitionController::Play() {
    if (m_Ani_) m_Ani_->Play("Appear");
    Start(After("Appear", &UITransitionController::OnAppearEnd));
}

void UITransitionController::PlayEnd() {
    if (m_Ani_) m_Ani_->Play("Disappear");
    Start(After("Disappear", &UITransitionController::EndTransition));
}

Routine UITransitionController::After(std::string state, void (UITransitionController::*step)()) {
    const auto isPlaying = [this, state] {
        return m_Ani_ && m_Ani_->Current() == state && m_Ani_->Done() < 1;
    };
    if (isPlaying()) co_await While(isPlaying);
    (this->*step)();
}

void UITransitionController::StartTransition() { CallOnce(m_StartCB_); }

void UITransitionController::OnAppearEnd() {
    if (std::exchange(m_AniEnd_, true)) return;
    StartTransition();
    if (m_Closed_) PlayEnd();
}

void UITransitionController::TryClose(Callback<> opened) {
    m_EndCB_.Add(std::move(opened));
    if (!std::exchange(m_Closed_, true) && m_AniEnd_) PlayEnd();
}

void UITransitionController::EndTransition() { CloseWindowWithinUIMgr(true); }

// However it ends, it leaves nothing undone. What it promised for its end may already show the next curtain.
void UITransitionController::OnCloseWindow(bool) {
    if (curInstance_ == this) curInstance_ = nullptr;
    UpdateTouch();
    StartTransition();
    CallOnce(m_EndCB_);
}

// ---- Touches ----

void UITransitionController::UpdateTouch() {
    UIRoot::Instance().EnableTouch(!curInstance_ || curInstance_->isBelowNotice_);
}

void UITransitionController::DownGradeCanvas() {
    if (m_Canvas_) m_Canvas_->order = orderBelowNotice;
    isBelowNotice_ = true;
    UpdateTouch();
}

void UITransitionController::UpGradeCanvas() {
    if (m_Canvas_) m_Canvas_->order = m_OldLayer_;
    isBelowNotice_ = false;
    UpdateTouch();
}
