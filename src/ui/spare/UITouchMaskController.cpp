#include "ui/UITouchMaskController.h"

#include "util/DebugUtil.h"

void UITouchMaskController::ShowMask(int taps) { byHand_.push_back(Take(taps)); }

// Taps may have released it before; then there is nothing to do.
void UITouchMaskController::HideMask() {
    while (!byHand_.empty()) {
        const int hold = byHand_.back();
        byHand_.pop_back();
        if (Release(hold)) return;
    }
    DebugUtil::LogWarning("No UITouchMask to Hide");
}
