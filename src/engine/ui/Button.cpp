/*
 * Turns pointer events into taps and a pressed look. `PointerDown` claims one finger, and the
 * other events count only if they come from it. `Tap` does the actual work for fingers and for
 * `TapAnywhere`, while `Sink` alone moves the faces and remembers whether they are down.
 */
#include "engine/ui/Button.h"

#include "engine/objects/SceneObject.h"
#include "engine/system/Sound.h"
#include "engine/time/Property.h"

namespace {

REGISTER_COMPONENT(Button);

// A button that the player needn't know of: the pointer doesn't show that there is something to tap.
class SecretButton : public Button {
    bool Answers(Vec2) const override { return false; }
};
REGISTER_COMPONENT(SecretButton);

void Move(SceneObject& face, float up) { Write(face, Property::y, Read(face, Property::y) + up); }

}  // namespace

void Button::Tap() {
    if (!IsUsable()) return;
    Sounds::PlayTap(sound);
    tapped();
}

// Only what covers everything reaches into the corner.
void Button::TapAnywhere() {
    // Climbs from the touched object to the nearest button. If that one isn't usable, `Tap` does
    // nothing and no other is tried.
    const SceneObject* touched = Touch::AreWidgetsEnabled() ? Touch::ObjectAt({1, 1}) : nullptr;
    while (touched && !touched->Get<Button>()) touched = touched->Parent();
    if (touched) touched->Get<Button>()->Tap();
}

void Button::PointerDown(const PointerEvent& event) {
    if (isDown_) return;
    finger_ = event.finger;
    isDown_ = true;
    Sink(IsUsable());
}

void Button::PointerUp(const PointerEvent& event) {
    if (event.finger != finger_) return;
    // `finger_` keeps its value, so `PointerTapped` still recognises the finger after this.
    isDown_ = false;
    Sink(false);
}

void Button::PointerTapped(const PointerEvent& event) {
    if (event.finger == finger_) Tap();
}

void Button::PointerEntered(const PointerEvent& event) {
    if (isDown_ && event.finger == finger_) Sink(IsUsable());
}

void Button::PointerLeft(const PointerEvent& event) {
    // `isDown_` stays set, so the button sinks again if the finger comes back.
    if (event.finger == finger_) Sink(false);
}

void Button::Hidden() {
    isDown_ = false;
    Sink(false);
}

void Button::Sink(bool sunk) {
    // The shift is relative, so doing it twice would leave the faces displaced.
    if (sunk == isSunk_) return;
    isSunk_ = sunk;
    const float by = sunk ? -sinksBy : sinksBy;
    if (sinks.empty()) Move(Owner(), by);
    for (const auto& face : sinks)
        if (face) Move(*face, by);
}
