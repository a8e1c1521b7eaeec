#pragma once

#include <string>

#include "engine/data/Fields.h"

// The key of a text, in a column of a table or a field of a template: "UI_button_ok". The words themselves
// are looked up when they are shown, never while something loads. Whoever checks the game's words finds all
// keys by this type.
struct TextKey : std::string {
    using std::string::string;
    TextKey(std::string key) : std::string(std::move(key)) {}
};

template <>
struct Describe<TextKey> {
    static ValueType Make() {
        return {.kind = ValueType::Kind::Named,
                .fromText =
                    [](void* key, std::string_view text) {
                        static_cast<TextKey*>(key)->assign(text);
                        return true;
                    },
                .toText = [](const void* key) { return std::string(*static_cast<const TextKey*>(key)); },
                .form = "text key"};
    }
};
