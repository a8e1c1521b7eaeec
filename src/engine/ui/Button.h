#pragma once

#include "engine/ui/Touch.h"

// Answers a tap. It sinks in the same frame in which the finger comes down.
class Button : public PointerListener {
public:
    Signal<> tapped;
    bool interactable = true;
    Ref<SceneObject> sinks;  // What moves down when pressed; its own object unless named.
    float sinksBy = 5;       // In canvas units.
    std::string sound;       // A clip to play when tapped; empty: none.
    FIELDS(Button, interactable, sinks, sinksBy, sound)

    void PointerDown(const PointerEvent& event) override;
    void PointerUp(const PointerEvent& event) override;
    void PointerTapped(const PointerEvent& event) override;
    void Hidden() override;

private:
    void Sink(bool pressed);
    bool isDown_ = false;
};
