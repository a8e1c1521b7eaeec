/*
 * Notes when a finger went down and, on a tap, clicks each running MirelEmptyButton that covers
 * the point, not just the first one found.
 */
#include "ui/widgets/spare/MirelScrollView.h"

#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(MirelScrollView);
REGISTER_COMPONENT(MirelEmptyButton);
REGISTER_COMPONENT(MirelEmptyRaycast);

constexpr double shortestTap = 0.05;  // In seconds; what is shorter is a finger that brushes past.

}  // namespace

Rect MirelEmptyRaycast::Bounds() const { return Owner().Rectangle() ? Owner().Rectangle()->Area() : Rect(); }

void MirelScrollView::PointerDown(const PointerEvent&) {
    IsTouched = true;
    lastDownTime_ = Clock::RealTime();
    OnTapScreen();
}

void MirelScrollView::PointerTapped(const PointerEvent& event) {
    // A tap 0.03 seconds after the finger went down clicks no button, though OnTapScreen has been
    // sent by then.
    if (Clock::RealTime() - lastDownTime_ < shortestTap) return;
    for (MirelEmptyButton* button : Owner().GetAll<MirelEmptyButton>())
        if (button->IsRunning() && button->Covers(ScreenToLocal(button->Owner(), event.at)))
            button->OnPointClick();
}
