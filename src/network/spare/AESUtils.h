#pragma once

#include <string>
#include <string_view>

// Enciphers what only the holders of the settings' AES key may read. The same data looks different each time.
// Whatever is wrong with the key or the data is an exception.
class AESUtils {
public:
    static std::string AESEncrypt(std::string_view data);
    // Texts and bytes are read back alike.
    static std::string AESDecrypt(std::string_view cipherText) { return AESDecryptBytes(cipherText); }
    static std::string AESDecryptBytes(std::string_view cipherText);
};
