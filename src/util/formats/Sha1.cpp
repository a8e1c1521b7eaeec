/*
 * Both forms write out the same 20 bytes, so texts from HashEx and Hash can't be compared with
 * each other.
 */
#include "util/formats/Sha1.h"

#include <fmt/ranges.h>
#include <openssl/evp.h>

#include <array>

#include "util/formats/Base64.h"

namespace {

std::array<unsigned char, 20> Digest(std::string_view text) {
    std::array<unsigned char, 20> digest{};
    EVP_Digest(text.data(), text.size(), digest.data(), nullptr, EVP_sha1(), nullptr);
    return digest;
}

}  // namespace

std::string Sha1::HashEx(std::string_view text) { return fmt::format("{:02x}", fmt::join(Digest(text), "")); }

std::string Sha1::Hash(std::string_view text) {
    const auto digest = Digest(text);
    // The size is given because a digest may contain zero bytes; 20 bytes make 28 letters.
    return Base64::Encode({reinterpret_cast<const char*>(digest.data()), digest.size()});
}
