/*
 * Keeps one shared mask window open while at least one numbered hold is in the list, and closes it
 * when the last is given back. TouchMaskHold owns one number and returns it through Release; taps
 * on the mask can also end holds, so a forgotten one does not block the player for good.
 */
#include "ui/UITouchMaskController.h"

#include <utility>

#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_WINDOW(UITouchMaskController);

}  // namespace

void UITouchMaskController::ReleaseAll() {
    sStack_.clear();
    Close();
}

// Numbers start at 1, which leaves 0 for an empty TouchMaskHold. The hold is recorded first, so it
// counts even when opening the window fails.
int UITouchMaskController::Take(int taps) {
    sStack_.push_back(++lastHold_);
    const int hold = lastHold_;
    Guarded([taps] { PutOnTop(taps); });
    return hold;
}

void UITouchMaskController::PutOnTop(int taps) {
    auto& windows = UIManager::Instance();
    if (sUI_)
        windows.LayerListInsertWindow(*sUI_);
    else
        sUI_ =
            windows.OpenTovelingWindow<UITouchMaskController>(UINameConst::UITouchMask, UIWindowType::Fixed);
    if (!sUI_) return;
    // The newest hold sets the limit for all and starts the count again.
    sUI_->m_MaxClick_ = taps;
    sUI_->m_ClickCount_ = 0;
}

bool UITouchMaskController::Release(int hold) {
    // A number that is already gone closes nothing, so a late release after ReleaseAll does no
    // harm to newer holds.
    const bool wasHeld = std::erase(sStack_, hold) > 0;
    if (wasHeld && sStack_.empty()) Close();
    return wasHeld;
}

// At the game's end there may be nobody left who could close it.
void UITouchMaskController::Close() {
    if (sUI_ && UIManager::HasInstance()) sUI_->CloseWindowWithinUIMgr(true);
}

void UITouchMaskController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    BindEvent("Mask", Bound(this, &UITouchMaskController::OnCloseClick), nullptr, false);
}

void UITouchMaskController::OnCloseClick() {
    // With a limit of 10, nine taps are swallowed and the tenth ends the oldest hold. The count
    // stays, so each further tap ends another.
    if (++m_ClickCount_ < m_MaxClick_ || sStack_.empty()) return;
    DebugUtil::Log("Close UITouchMask By Click");
    Release(sStack_.front());
}

// ---- The hold ----

TouchMaskHold TouchMaskHold::Take(int taps) {
    TouchMaskHold hold;
    hold.number_ = UITouchMaskController::Take(taps);
    return hold;
}

TouchMaskHold::TouchMaskHold(TouchMaskHold&& other) noexcept : number_(std::exchange(other.number_, 0)) {}

TouchMaskHold& TouchMaskHold::operator=(TouchMaskHold&& other) noexcept {
    if (this != &other) {
        Release();
        number_ = std::exchange(other.number_, 0);
    }
    return *this;
}

void TouchMaskHold::Release() {
    if (const int hold = std::exchange(number_, 0)) UITouchMaskController::Release(hold);
}
