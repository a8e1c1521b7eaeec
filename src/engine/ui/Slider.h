#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/ui/Widget.h"

// A value from 0 to 1 that can be seen: the progress of a load, how far the next chest is, how loud the
// music. Players can move it themselves once it is interactable.
class Slider : public Widget {
public:
    Signal<float> changed;
    Ref<SceneObject> fill;  // Grows to the right, or upwards: a filled image, else a rectangle in its parent.
    Ref<SceneObject> handle;  // Moves along with its parent's length.
    bool isUpright = false;
    FIELDS(Slider, value, interactable, fill, handle, isUpright)

    Slider() { interactable = false; }  // Most only show something.

    float Value() const { return value; }
    // Moves it, and tells `changed` when that made a difference.
    void Set(float value);

    void Created() override;
    void PointerDown(const PointerEvent& event) override;
    bool Listens() const override { return interactable; }
    bool WantsDrag() const override { return interactable; }
    void Dragged(const PointerEvent& event) override;

private:
    void ShowValue();
    void MoveTo(Vec2 finger);

    float value = 0;
};
