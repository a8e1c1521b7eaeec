#pragma once

#include <string>

#include "engine/objects/Component.h"

// Gives its object's label a text: a key in the player's language, or words as they stand.
class LocalizeRichText : public Component {
public:
    FIELDS(LocalizeRichText)

    // Shows the words as they stand; with clearTerm a later change of language leaves them alone.
    void SetText(const std::string& text, bool clearTerm);
};
