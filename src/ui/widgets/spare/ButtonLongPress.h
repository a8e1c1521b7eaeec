#pragma once

#include "engine/ui/Touch.h"

// A button that works in every frame for as long as it is held.
class ButtonLongPress : public PointerListener {
public:
    Signal<> onPress;

    void Frame() override {
        if (isPressing_) onPress();
    }
    void PointerDown(const PointerEvent& event) override { isPressing_ = true; }
    void PointerUp(const PointerEvent& event) override { isPressing_ = false; }
    void PointerLeft(const PointerEvent& event) override { isPressing_ = false; }
    void Hidden() override { isPressing_ = false; }

private:
    bool isPressing_ = false;
};
