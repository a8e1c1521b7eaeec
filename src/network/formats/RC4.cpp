/*
 * Enciphers by mixing each byte with a key stream through exclusive or, so the same call with the
 * same key also deciphers. The key first shuffles a table of 256 bytes, which the stream then
 * keeps shuffling.
 */
#include "network/formats/RC4.h"

#include <array>
#include <cstdint>
#include <numeric>
#include <stdexcept>
#include <utility>

std::string RC4::Encrypt(std::string_view key, std::string_view data) {
    if (key.empty()) throw std::invalid_argument("a cipher without a key");
    std::array<std::uint8_t, 256> state;
    std::iota(state.begin(), state.end(), std::uint8_t(0));
    std::uint8_t other = 0;
    for (std::size_t i = 0; i < state.size(); ++i) {
        other += state[i] + std::uint8_t(key[i % key.size()]);
        std::swap(state[i], state[other]);
    }

    std::string result(data);
    std::uint8_t one = 0;
    other = 0;
    for (char& byte : result) {
        // Both indexes are bytes and wrap from 255 to 0, so they stay inside the table.
        other += state[++one];
        std::swap(state[one], state[other]);
        byte ^= char(state[std::uint8_t(state[one] + state[other])]);
    }
    return result;
}
