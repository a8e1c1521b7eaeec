/*
 * Enciphers and deciphers bytes with AES in CFB mode, under the key from the configuration.
 * AESEncrypt puts a random block in front and padding behind; AESDecryptBytes uses the first
 * enciphered block as the vector for the rest, and takes the padding off again. Both go through
 * Run, which is told only the direction, the vector and the data.
 */
#include "network/spare/AESUtils.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

#include "config/ConfigurationController.h"

namespace {

constexpr std::size_t block = 16;

const EVP_CIPHER* CipherFor(const std::string& key) {
    switch (key.size()) {
        case 16:
            return EVP_aes_128_cfb128();
        case 24:
            return EVP_aes_192_cfb128();
        case 32:
            return EVP_aes_256_cfb128();
    }
    throw std::invalid_argument("AesKey: 16, 24 or 32 bytes are expected");
}

const unsigned char* Raw(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.data());
}

std::string Run(bool enciphers, std::string_view vector, std::string_view data) {
    const std::string& key = ConfigurationController::Instance().AesKey;
    // Owned this way, the context is freed also when CipherFor throws.
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    // CFB gives as many bytes as it takes, so the result has its size from the start and no final
    // step is needed.
    std::string result(data.size(), '\0');
    int length = 0;
    if (!EVP_CipherInit_ex(cipher.get(), CipherFor(key), nullptr, Raw(key), Raw(vector), enciphers) ||
        !EVP_CipherUpdate(cipher.get(), reinterpret_cast<unsigned char*>(result.data()), &length, Raw(data),
                          int(data.size())))
        throw std::runtime_error("the cipher fails");
    return result;
}

}  // namespace

// Each block is read with the one before it. So a first block of chance takes the place of a vector that
// would have to be sent along.
std::string AESUtils::AESEncrypt(std::string_view data) {
    std::string vector(block, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(vector.data()), int(block)) != 1)
        throw std::runtime_error("there is no chance to draw from");
    // Between 1 and 16, never 0: 20 bytes get 12 more, and 16 bytes get 16. So the last byte can
    // always tell the length.
    const std::size_t padding = block - data.size() % block;
    return Run(true, vector, vector + std::string(data) + std::string(padding, char(padding)));
}

std::string AESUtils::AESDecryptBytes(std::string_view cipherText) {
    // Even empty data gives 32 bytes: the random block and a full block of padding.
    if (cipherText.size() < 2 * block || cipherText.size() % block)
        throw std::invalid_argument("this was never enciphered");
    std::string data = Run(false, cipherText.substr(0, block), cipherText.substr(block));
    const std::size_t padding = static_cast<unsigned char>(data.back());
    if (padding < 1 || padding > block)
        throw std::invalid_argument("the data is damaged, or was enciphered with another key");
    data.resize(data.size() - padding);
    return data;
}
