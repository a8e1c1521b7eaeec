/*
 * Encrypts and decrypts bytes through the string methods of the class, but refuses empty input
 * with std::invalid_argument before any of it reaches them.
 */
#include "util/RijndaelManager.h"

#include <stdexcept>

std::string RijndaelManager::EncryptBytesToBytes(std::string_view plainBytes) const {
    if (plainBytes.empty()) throw std::invalid_argument("the cipher needs a plainBytes");
    return EncryptStringToBytes(plainBytes);
}

std::string RijndaelManager::DecryptBytesFromBytes(std::string_view cipherBytes) const {
    if (cipherBytes.empty()) throw std::invalid_argument("the cipher needs a cipherBytes");
    return DecryptStringFromBytes(cipherBytes);
}
