/*
 * Tells taps from scrolling and passes them to the empty buttons below the view. PointerDown notes
 * the time and reports each touch through OnTapScreen; PointerUp then judges by duration and
 * distance. There is no upper limit of time, so a long hold counts as a tap too.
 */
#include "ui/widgets/MirelScrollView.h"

#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(MirelScrollView);
REGISTER_COMPONENT(MirelEmptyButton);
REGISTER_COMPONENT(MirelEmptyRaycast);

constexpr double shortestTap = 0.05;  // In seconds; what is shorter is a finger that brushes past.
constexpr float longestWay = 120;     // In pixels; who moves further scrolls.

}  // namespace

Rect MirelEmptyRaycast::Bounds() const { return Owner().Rectangle() ? Owner().Rectangle()->Area() : Rect(); }

void MirelScrollView::PointerDown(const PointerEvent&) {
    IsTouched = true;
    lastDownTime_ = Clock::RealTime();
    OnTapScreen();
}

void MirelScrollView::PointerUp(const PointerEvent& event) {
    IsTouched = false;
    // 0.2 seconds and 50 pixels make a tap; 0.03 seconds or 120 pixels don't.
    if (Clock::RealTime() - lastDownTime_ < shortestTap ||
        (event.at - event.pressedAt).Length() >= longestWay)
        return;
    // It doesn't stop at the first hit: where running buttons overlap, each of them gets the
    // click.
    for (MirelEmptyButton* button : Owner().GetAll<MirelEmptyButton>())
        if (button->IsRunning() && button->Covers(ScreenToLocal(button->Owner(), event.at)))
            button->OnPointClick();
}
