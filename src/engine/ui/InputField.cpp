#include "engine/ui/InputField.h"

#include "engine/objects/SceneObject.h"
#include "engine/system/Pending.h"

namespace {
REGISTER_COMPONENT(InputField);
}

void InputField::Created() { ShowText(); }

void InputField::Set(const std::string& wanted) {
    if (wanted == text) return;
    text = wanted;
    ShowText();
    changed(text);
}

void InputField::ShowText() {
    if (label) label->text = text;
    if (shownIfEmpty) shownIfEmpty->SetActive(text.empty());
}

void InputField::PointerTapped(const PointerEvent&) { Open(); }

void InputField::Open() { Pending("InputField::Open"); }
