/*
 * Measures the UTF-8 character at the start of a text: the first byte tells the length, and the
 * bytes after it must fit.
 */
#include "util/formats/Utf8.h"

namespace {

bool IsBetween(unsigned char byte, int lowest, int highest) { return byte >= lowest && byte <= highest; }

}  // namespace

std::size_t Utf8::CharacterLength(std::string_view text) {
    const auto byte = [&](std::size_t i) {
        // Past the end it reads 0, which continues no character, so one that is cut off gives 0.
        return static_cast<unsigned char>(i < text.size() ? text[i] : 0);
    };
    const auto goesOn = [&](std::size_t i) { return IsBetween(byte(i), 0x80, 0xBF); };
    const unsigned char first = byte(0);
    if (first < 0x80) return 1;
    if (IsBetween(first, 0xC2, 0xDF)) return goesOn(1) ? 2 : 0;
    // No character is longer than need be, a half of a pair, or beyond the last one.
    if (IsBetween(first, 0xE0, 0xEF)) {
        const bool fits = IsBetween(byte(1), first == 0xE0 ? 0xA0 : 0x80, first == 0xED ? 0x9F : 0xBF);
        return fits && goesOn(2) ? 3 : 0;
    }
    if (IsBetween(first, 0xF0, 0xF4)) {
        const bool fits = IsBetween(byte(1), first == 0xF0 ? 0x90 : 0x80, first == 0xF4 ? 0x8F : 0xBF);
        return fits && goesOn(2) && goesOn(3) ? 4 : 0;
    }
    // Here end stray continuation bytes, 0xC0, 0xC1 and everything above 0xF4.
    return 0;
}
