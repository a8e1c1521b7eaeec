#pragma once

#include <string>
#include <string_view>

// Digests of texts. The server knows a device by that of its name, not by the name itself.
class Sha1 {
public:
    static std::string HashEx(std::string_view text);  // 40 hexadecimal digits.
    static std::string Hash(std::string_view text);    // Base64.
};
