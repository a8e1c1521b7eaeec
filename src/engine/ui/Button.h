#pragma once

#include <string>
#include <vector>

#include "engine/ui/Widget.h"

// Answers a tap. It sinks in the same frame in which the finger comes down, and rises when the finger leaves.
class Button : public Widget {
public:
    Signal<> tapped;
    // What moves down when pressed; its own object unless others are named. In a Layout, which puts its
    // children back in their places, they have to be named.
    std::vector<Ref<SceneObject>> sinks;
    float sinksBy = 5;  // In canvas units.
    std::string sound;  // A clip to play when tapped, as a resource; empty: none.
    FIELDS(Button, interactable, sinks, sinksBy, sound)

    // Taps it, as a finger would.
    void Tap();
    // Taps the button that answers all over the screen, if there is one now.
    static void TapAnywhere();

    void PointerDown(const PointerEvent& event) override;
    void PointerUp(const PointerEvent& event) override;
    void PointerTapped(const PointerEvent& event) override;
    void PointerEntered(const PointerEvent& event) override;
    void PointerLeft(const PointerEvent& event) override;
    void Hidden() override;

private:
    void Sink(bool sunk);

    int finger_ = -1;  // The one that pressed it; others are ignored meanwhile.
    bool isDown_ = false;
    bool isSunk_ = false;
};
