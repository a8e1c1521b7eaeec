#pragma once

#include <string>
#include <string_view>

// The cipher of the file "PluginsConfig", with the settings' PluginsConfigKey. Such files exist, so it stays
// as it is; whatever is new takes AESUtils. Whatever is wrong with the key or the text is an exception.
class EncryptDecrypt {
public:
    static std::string Decrypt(std::string_view text);

    // ---- Spare: the game does without these ----

    static std::string Encrypt(std::string_view text);

private:
    static std::string Run(bool enciphers, std::string_view data);
};
