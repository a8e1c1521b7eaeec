/*
 * Turns bytes into Base64 and back with OpenSSL's block functions. Those write into buffers that
 * must already be large enough, so both ways work out the size first and trim afterwards. Decode
 * is stricter than OpenSSL and checks the text itself.
 */
#include "util/formats/Base64.h"

#include <openssl/evp.h>

#include <algorithm>
#include <stdexcept>

namespace {

const unsigned char* Raw(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Raw(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

}  // namespace

std::string Base64::Encode(std::string_view bytes) {
    // Four letters for every three bytes begun: 4 bytes need 8 letters, and 9 places with the
    // zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // OpenSSL writes a zero behind it.
    EVP_EncodeBlock(Raw(text), Raw(bytes), int(bytes.size()));
    text.pop_back();
    return text;
}

std::string Base64::Decode(std::string_view text) {
    // OpenSSL would skip blanks, end at "-", and take "=" in the middle for a letter.
    constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    const std::size_t end = std::min(text.find_first_not_of(letters), text.size());
    const bool isPadded = text.size() - end <= 2 && text.find_first_not_of('=', end) == text.npos;
    std::string bytes(text.size() / 4 * 3, '\0');
    if (text.size() % 4 != 0 || !isPadded || EVP_DecodeBlock(Raw(bytes), Raw(text), int(text.size())) < 0)
        throw std::invalid_argument("the text is no Base64");
    // OpenSSL counts each "=" as a zero byte. "TQ==" fills three bytes, of which one is real.
    bytes.resize(bytes.size() - (text.size() - end));
    return bytes;
}
