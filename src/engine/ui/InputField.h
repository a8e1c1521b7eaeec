#pragma once

#include <functional>
#include <string>

#include "engine/draw/Label.h"
#include "engine/ui/Touch.h"

// A line that the player writes: a name, a message to the support.
class InputField : public PointerListener {
public:
    Ref<Label> label;               // Shows the text.
    Ref<SceneObject> shownIfEmpty;  // A hint of what belongs here.
    int longest = 0;                // In characters; 0: any length.
    FIELDS(InputField, text, label, shownIfEmpty, longest)

    Signal<const std::string&> changed;
    // Asked for each character that is typed; false leaves it out. Empty: all are taken.
    std::function<bool(char32_t)> accepts;

    const std::string& Text() const { return text; }
    // Puts a text there, and tells `changed` when that made a difference.
    void Set(const std::string& text);
    // Lets the player write, as a tap on it does.
    void Open();

    void Created() override;
    void PointerTapped(const PointerEvent& event) override;

private:
    void ShowText();

    std::string text;
};
