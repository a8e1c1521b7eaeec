#pragma once

#include <string>
#include <string_view>

// Bytes as plain letters, for places that only keep texts.
class Base64 {
public:
    static std::string Encode(std::string_view bytes);
    // Throws std::invalid_argument for anything that isn't whole, well-formed Base64.
    static std::string Decode(std::string_view text);
};
