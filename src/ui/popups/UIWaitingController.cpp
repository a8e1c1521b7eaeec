#include "ui/popups/UIWaitingController.h"

#include <utility>

#include "engine/time/Clock.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/WaitingHold.h"

namespace {

REGISTER_WINDOW(UIWaitingController);

}  // namespace

void UIWaitingController::Popup(float timeout, Callback<> onTimeout) {
    ++lastWait_;
    auto* waiting = UIManager::Instance().OpenHomeWindow<UIWaitingController>(UINameConst::UIWaiting);
    if (!waiting) return;
    waiting->until_ = Clock::RealTime() + timeout;
    waiting->onTimeout_ = std::move(onTimeout);
}

// An answer that comes at once leaves no trace of the waiting, and no sound either. The time is for those who
// open it by its path alone.
void UIWaitingController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    until_ = Clock::RealTime() + 10;
}

void UIWaitingController::Frame() {
    if (Clock::RealTime() < until_ - Clock::Hair) return;
    const double waited = until_;
    Guarded([late = std::exchange(onTimeout_, {})] { late(); });
    if (until_ == waited && !onTimeout_) CloseWindowWithinUIMgr(true);
}

// ---- The hold ----

WaitingHold WaitingHold::Take(float seconds, Callback<> timedOut) {
    UIWaitingController::Popup(seconds, std::move(timedOut));
    WaitingHold hold;
    hold.wait_ = std::make_unique<const Wait>(UIWaitingController::lastWait_);
    return hold;
}

// At the game's end there may be nobody left who could close it.
WaitingHold::Wait::~Wait() {
    if (number == UIWaitingController::lastWait_ && UIManager::HasInstance()) Global::HideUIWaiting();
}
