#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "framework/Manager.h"

// Enciphers what the game keeps on the player's device, so that nobody changes his coins with a text editor.
// Key and vector are settings, and every later version needs the same ones: what was stored under others
// can't be read any more. The same text always gives the same bytes.
class RijndaelManager : public Manager<RijndaelManager> {
public:
    std::string RijndaelKey;  // 32 bytes.
    std::string RijndaelIV;   // 16 bytes.

    // Takes both from the settings; throws a UsageError when one of them is no good.
    void InitImmediately() override;

    // There and back. Nothing to work on and a missing key are a std::invalid_argument; damaged data, and
    // data of another key, a std::runtime_error.
    std::string EncryptStringToBytes(std::string_view plainText) const;
    std::string DecryptStringFromBytes(std::string_view cipherText) const;

    // The cipher for texts as a function that any thread may call, and that outlives the manager.
    std::function<std::string(std::string_view plainText)> Encipherer() const;

    // ---- Spare: the game does without these ----

    // The same for what is no text.
    std::string EncryptBytesToBytes(std::string_view plainBytes) const;
    std::string DecryptBytesFromBytes(std::string_view cipherBytes) const;
};
