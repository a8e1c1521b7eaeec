#pragma once

#include "engine/draw/Graphic.h"
#include "engine/ui/ScrollView.h"

// A place that can be touched and not seen, on a layer above what a MirelScrollView scrolls.
class MirelEmptyRaycast : public Graphic {
public:
    FIELDS(MirelEmptyRaycast, order, catchesTouch)

    void Paint(Painter& painter) override {}
    Rect Bounds() const override;
};

class MirelEmptyButton : public MirelEmptyRaycast {
public:
    Signal<> OnPointClick;
};

// A scroll view that hears of taps, too, and passes them on to the unseen buttons under the finger.
class MirelScrollView : public ScrollView {
public:
    Signal<> OnTapScreen;
    bool IsTouched = false;

    bool Listens() const override { return true; }
    void PointerDown(const PointerEvent& event) override;
    void PointerUp(const PointerEvent& event) override { IsTouched = false; }
    void PointerTapped(const PointerEvent& event) override;

private:
    double lastDownTime_ = 0;
};
