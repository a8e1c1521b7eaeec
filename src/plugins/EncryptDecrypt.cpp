/*
 * Turns text that is Base64 over AES-128 ciphertext back into plain bytes. Decrypt undoes the
 * Base64 and hands the bytes to Run, which serves both directions with the key from the settings.
 * A key of another length, or a step that OpenSSL refuses, ends in an exception.
 */
#include "plugins/EncryptDecrypt.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

#include "config/ConfigurationController.h"
#include "util/formats/Base64.h"

std::string EncryptDecrypt::Run(bool enciphers, std::string_view data) {
    const std::string& key = ConfigurationController::Instance().PluginsConfigKey;
    if (key.size() != 16) throw std::invalid_argument("PluginsConfigKey: 16 bytes are expected");
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    // Padding can add up to one block of 16 bytes, which is also the key's length: 16 bytes
    // enciphered become 32.
    std::string result(data.size() + key.size(), '\0');
    auto* const begin = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr,
                           reinterpret_cast<const unsigned char*>(key.data()), nullptr, enciphers) ||
        !EVP_CipherUpdate(cipher.get(), begin, &length, reinterpret_cast<const unsigned char*>(data.data()),
                          int(data.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), begin + length, &rest))
        throw std::invalid_argument("this was never enciphered, or with another key");
    // Only now is the true length known, so the spare bytes are cut off.
    result.resize(std::size_t(length + rest));
    return result;
}

std::string EncryptDecrypt::Decrypt(std::string_view text) { return Run(false, Base64::Decode(text)); }
