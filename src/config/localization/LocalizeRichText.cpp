#include "config/localization/LocalizeRichText.h"

#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"

namespace {

REGISTER_COMPONENT(LocalizeRichText);

}  // namespace

void LocalizeRichText::SetText(const std::string& text, bool) {
    if (Label* label = Owner().Get<Label>()) label->text = text;
}
