#pragma once

#include "engine/ui/Touch.h"

// Keeps all taps from the game while something is said that asks for nothing: each of them will do.
class GuideTouchAnywhere : public PointerListener {
public:
    FIELDS(GuideTouchAnywhere)

    Callback<bool> OnTouchMaskEvent;

    void PointerTapped(const PointerEvent&) override { OnTouchMaskEvent(true); }
};
