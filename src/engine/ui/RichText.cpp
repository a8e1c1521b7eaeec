/*
 * Hands a tap to the label as a point in its own coordinates and reports the link found there;
 * without a label there is none.
 */
#include "engine/ui/RichText.h"

#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace {
REGISTER_COMPONENT(RichText);
}

std::string RichText::LinkAt(Vec2 screen) const {
    const auto* label = Owner().Get<Label>();
    return label ? label->LinkAt(ScreenToLocal(Owner(), screen)) : "";
}

void RichText::PointerTapped(const PointerEvent& event) {
    const std::string link = LinkAt(event.at);
    if (!link.empty()) linkTapped(link);
}
