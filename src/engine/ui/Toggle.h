#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/ui/Widget.h"

// A switch with two states: a tap turns it to the other one.
class Toggle : public Widget {
public:
    Signal<bool> changed;
    Ref<SceneObject> shownWhenOn, shownWhenOff;  // The tick, the coloured tab; either may be left out.
    std::string sound;                           // A clip to play when tapped, as a resource.
    FIELDS(Toggle, isOn, interactable, shownWhenOn, shownWhenOff, sound)

    bool IsOn() const { return isOn; }
    // Turns it, and tells `changed` when that made a difference.
    void Set(bool on);
    void SetSilently(bool on);

    void Created() override;
    void PointerTapped(const PointerEvent& event) override;

private:
    void ShowState();

    bool isOn = false;
};

// The toggles at and below its object: one of them at most is on, such as the tab that is open.
class ToggleGroup : public Component {
public:
    bool mayBeEmpty = false;  // Whether a tap on the one that is on turns it off.
    FIELDS(ToggleGroup, mayBeEmpty)

    Toggle* Chosen() const;
};
