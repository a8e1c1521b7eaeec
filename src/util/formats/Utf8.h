#pragma once

#include <cstddef>
#include <string_view>

// Texts from outside may hold any bytes.
class Utf8 {
public:
    // What stands in the place of bytes that are no character.
    static constexpr std::string_view replacement = "\xEF\xBF\xBD";

    // How many bytes the character at the beginning of this text has; 0 when there is none.
    static std::size_t CharacterLength(std::string_view text);
};
