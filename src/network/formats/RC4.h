#pragma once

#include <string>
#include <string_view>

// The cipher that the game's server speaks, in both directions. It is weak by today's measure: what keeps
// strangers out on the way is https.
class RC4 {
public:
    // Throws std::invalid_argument when the key is empty.
    static std::string Encrypt(std::string_view key, std::string_view data);
    static std::string Decrypt(std::string_view key, std::string_view data) { return Encrypt(key, data); }
};
