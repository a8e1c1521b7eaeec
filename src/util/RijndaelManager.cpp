/*
 * Runs AES-256 in CBC mode over whole texts held in memory. InitImmediately turns two settings
 * from hexadecimal digits into key and vector, and has to come before any enciphering, since Run
 * refuses a key or vector of the wrong length. Both directions go through Run and differ only in
 * the flag they hand to OpenSSL.
 */
#include "util/RijndaelManager.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <charconv>
#include <stdexcept>

#include "engine/data/Settings.h"
#include "engine/system/Program.h"

namespace {

REGISTER_COMPONENT(RijndaelManager);

constexpr std::size_t keyLength = 32;
constexpr std::size_t vectorLength = 16;

struct LocalDataSettings {
    std::string local_data_key;
    std::string local_data_iv;
    FIELDS(LocalDataSettings, local_data_key, local_data_iv)
};

// The error names the setting and never what it says: it is a secret.
std::string BytesOf(const std::string& digits, std::size_t length, const char* setting) {
    std::string bytes(length, '\0');
    bool isGood = digits.size() == 2 * length;
    for (std::size_t i = 0; isGood && i < length; ++i) {
        // Both digits must be used up: "4f" is read to its end, while "4g" stops after the 4 and
        // is refused. A sign or an "0x" fails in the same way.
        const char* pair = digits.data() + 2 * i;
        unsigned char byte = 0;
        isGood = std::from_chars(pair, pair + 2, byte, 16).ptr == pair + 2;
        bytes[i] = char(byte);
    }
    if (!isGood) throw UsageError(fmt::format("{}: {} hexadecimal digits are expected", setting, 2 * length));
    return bytes;
}

const unsigned char* Raw(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

void Expect(bool isGood, const char* name) {
    if (!isGood) throw std::invalid_argument(fmt::format("the cipher needs a {}", name));
}

// The numbers are those that EVP_CipherInit_ex takes for its direction, so they can't be changed
// freely.
enum class Way { Decipher = 0, Encipher = 1 };

std::string Run(Way way, const std::string& key, const std::string& vector, std::string_view data,
                const char* nameOfData) {
    Expect(!data.empty(), nameOfData);
    Expect(key.size() == keyLength, "Key");
    Expect(vector.size() == vectorLength, "IV");

    // Owned from the start, so that the context is freed on the throw below, too.
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, so one block more is always enough: 16 bytes become 32, and 20
    // also become 32.
    std::string result(data.size() + vectorLength, '\0');
    auto out = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    // The order matters: the last step writes behind what the update wrote, and when deciphering
    // it fails on bad padding.
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Raw(key), Raw(vector), int(way)) ||
        !EVP_CipherUpdate(cipher.get(), out, &length, Raw(data), int(data.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), out + length, &rest))
        throw std::runtime_error("the data is damaged, or was enciphered with another key");
    // Cuts off the room that wasn't needed; when deciphering, the padding is gone as well.
    result.resize(std::size_t(length + rest));
    return result;
}

}  // namespace

void RijndaelManager::InitImmediately() {
    const auto settings = Settings::Read<LocalDataSettings>("Settings/ConfigurationController");
    RijndaelKey = BytesOf(settings.local_data_key, keyLength, "local_data_key");
    RijndaelIV = BytesOf(settings.local_data_iv, vectorLength, "local_data_iv");
}

std::string RijndaelManager::EncryptStringToBytes(std::string_view plainText) const {
    return Run(Way::Encipher, RijndaelKey, RijndaelIV, plainText, "plainText");
}

std::string RijndaelManager::DecryptStringFromBytes(std::string_view cipherText) const {
    return Run(Way::Decipher, RijndaelKey, RijndaelIV, cipherText, "cipherText");
}

std::function<std::string(std::string_view)> RijndaelManager::Encipherer() const {
    // Key and vector are copied instead of capturing the manager, so a later change of its members
    // doesn't reach this function.
    return [key = RijndaelKey, vector = RijndaelIV](std::string_view plainText) {
        return Run(Way::Encipher, key, vector, plainText, "plainText");
    };
}
