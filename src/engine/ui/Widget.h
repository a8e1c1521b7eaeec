#pragma once

#include "engine/ui/Touch.h"

// What the player uses with a finger: a button, a switch, a slider, a field to write in.
class Widget : public PointerListener {
public:
    bool interactable = true;  // While false it swallows taps without an answer.

    // Whether it can be used now. That takes its own switch, and all CanvasGroups around it.
    bool IsUsable() const;
    bool Answers(Vec2) const override { return IsUsable(); }
};
