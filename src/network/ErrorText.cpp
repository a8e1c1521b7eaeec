/*
 * Prepares an error's text for reporting: the home folder becomes "~", addresses lose their query,
 * then the rest is copied character by character as UTF-8, up to a limit. Shortening comes last,
 * as a folder cut in half would no longer be found.
 */
#include "network/ErrorText.h"

#include <algorithm>
#include <cstddef>
#include <cstdlib>

#include "util/formats/Utf8.h"

namespace {

constexpr std::size_t longest = 1000;  // Bytes.

void HideHome(std::string& text) {
    const char* home = std::getenv("HOME");
    const std::string_view folder = home ? home : "";
    if (folder.size() < 2) return;  // Some services live in "/".
    for (std::size_t at = 0; (at = text.find(folder, at)) != text.npos; ++at)
        text.replace(at, folder.size(), "~");
}

// What follows the "?" can be a token.
void CutAddresses(std::string& text) {
    constexpr std::string_view ends = " \t\r\n\"'<>";
    for (std::size_t at = 0; (at = text.find("://", at)) != text.npos; ++at) {
        const std::size_t end = std::min(text.find_first_of(ends, at), text.size());
        const std::size_t query = text.find('?', at);
        // A "?" beyond the address's end is ordinary text and stays.
        if (query < end) text.erase(query, end - query);
    }
}

}  // namespace

std::string ErrorText(std::string_view text) {
    std::string open(text);
    HideHome(open);
    CutAddresses(open);

    std::string harmless;
    for (std::string_view rest = open; !rest.empty();) {
        const std::size_t length = Utf8::CharacterLength(rest);
        const std::string_view letter = length ? rest.substr(0, length) : Utf8::replacement;
        // Only whole characters go in: after 999 bytes, a two-byte letter ends the text.
        if (harmless.size() + letter.size() > longest) break;
        harmless += letter;
        // A broken byte has length 0; dropping one byte keeps the loop moving.
        rest.remove_prefix(std::max<std::size_t>(length, 1));
    }
    return harmless;
}
