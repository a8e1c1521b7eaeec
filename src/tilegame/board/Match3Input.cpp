/*
 * Collects the fingers that come down and reports a tap when one of them is lifted off the canvas.
 */
#include "tilegame/board/Match3Input.h"

#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"

bool Match3Input::IsAsked() const { return Clock::FrameCount() - lastFrame_ <= 1; }

bool Match3Input::HasInput() {
    // Has to run before lastFrame_ is renewed: last asked in frame 10, frame 11 still counts as
    // play, while frame 12 clears the fingers.
    if (!IsAsked()) m_PressedTouches_.clear();
    lastFrame_ = Clock::FrameCount();

    bool hasTap = false;
    for (const Finger& finger : Touch::Fingers()) {
        if (finger.phase == Finger::Phase::Down) m_PressedTouches_.push_back(finger.id);
        if (finger.phase != Finger::Phase::Up && finger.phase != Finger::Phase::Cancelled) continue;
        const bool wasPressed = std::erase(m_PressedTouches_, finger.id) > 0;
        // What lies over the board keeps its taps to itself.
        if (!wasPressed || finger.phase == Finger::Phase::Cancelled || Touch::IsOnCanvas(finger.id)) continue;
        CurInput = finger.at;
        hasTap = true;
    }
    return hasTap;
}
