#pragma once

#include <string>

#include "engine/draw/Sprite.h"
#include "engine/ui/Touch.h"

// What the label on the same object holds besides letters: links that can be tapped, as in
// <a href=https://example.org>our page</a>, and pictures between the words.
class RichText : public PointerListener {
public:
    FIELDS(RichText)

    // Told with the address of the link.
    Signal<const std::string&> linkTapped;
    // The address at a point of the screen; empty when there is no link.
    std::string LinkAt(Vec2 screen) const;
    // The picture that stands for a name in the text: <picture=coin>.
    void SetPicture(const std::string& name, const SpriteName& sprite);

    void PointerTapped(const PointerEvent& event) override;
};
