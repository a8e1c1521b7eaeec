#include "engine/ui/RichText.h"

#include "engine/system/Pending.h"

namespace {
REGISTER_COMPONENT(RichText);
}

std::string RichText::LinkAt(Vec2) const { return Pending("RichText::LinkAt", std::string()); }

void RichText::SetPicture(const std::string&, const SpriteName&) { Pending("RichText::SetPicture"); }

void RichText::PointerTapped(const PointerEvent& event) {
    const std::string link = LinkAt(event.at);
    if (!link.empty()) linkTapped(link);
}
