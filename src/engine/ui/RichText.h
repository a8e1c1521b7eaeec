#pragma once

#include <string>

#include "engine/ui/Touch.h"

// Lets the links in the label on the same object be tapped.
class RichText : public PointerListener {
public:
    FIELDS(RichText)

    // Told with the address of the link.
    Signal<const std::string&> linkTapped;
    // The address at a point of the screen; empty when there is no link.
    std::string LinkAt(Vec2 screen) const;

    void PointerTapped(const PointerEvent& event) override;
    bool Answers(Vec2 screen) const override { return !LinkAt(screen).empty(); }
};
