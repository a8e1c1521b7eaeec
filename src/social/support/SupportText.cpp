/*
 * Turns web addresses in a reply into links and passes the text around them through
 * LocaleConfigManager::Harmless. WithLinks looks for "http", lets AddressAt measure the address
 * that begins there, and goes on behind it. AddressAt takes scheme, host, port and path in this
 * order, each measured from where the last one ended.
 */
#include "social/support/SupportText.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/localization/LocaleConfigManager.h"

namespace {

// Plain ranges of ASCII: a byte of an accented letter is no word, and so ends an address.
bool IsWord(char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
           (letter >= '0' && letter <= '9') || letter == '_' || letter == '-';
}

// How many letters from the start on are words, or one of these signs.
std::size_t Length(std::string_view text, std::string_view signs) {
    const auto isOver = [&](char letter) { return !IsWord(letter) && signs.find(letter) == signs.npos; };
    return std::size_t(std::ranges::find_if(text, isOver) - text.begin());
}

std::string_view WithoutDots(std::string_view text) {
    while (text.ends_with('.')) text.remove_suffix(1);
    return text;
}

// The address that the text begins with: "https://example.org/help?id=1"; empty when it is none. A dot at its
// end is the sentence's.
std::string_view AddressAt(std::string_view text) {
    std::size_t length = text.starts_with("https://") ? 8 : text.starts_with("http://") ? 7 : 0;
    if (length == 0) return {};
    const std::string_view host = WithoutDots(text.substr(length, Length(text.substr(length), ".")));
    if (host.find('.') == host.npos || host.starts_with('.') || host.find("..") != host.npos) return {};
    length += host.size();
    if (text.substr(length).starts_with(':')) {
        const std::size_t port = text.find_first_not_of("0123456789", length + 1);
        if (port != length + 1) length = std::min(port, text.size());
    }
    // None of these signs is a space, a quote or an angle bracket, which would break the href that
    // WithLinks writes without quotes.
    if (text.substr(length).starts_with('/')) length += Length(text.substr(length), "./?%&=");
    return WithoutDots(text.substr(0, length));
}

}  // namespace

std::string SupportText::WithLinks(std::string_view reply) {
    std::string shown;
    std::size_t told = 0;
    // `told` counts the letters of the reply that are already in `shown`; this adds those from
    // there up to `end`.
    const auto tell = [&](std::size_t end) {
        shown += LocaleConfigManager::Harmless(reply.substr(told, end - told));
    };
    for (std::size_t at = reply.find("http"); at != reply.npos; at = reply.find("http", at + 1)) {
        const std::string_view address = AddressAt(reply.substr(at));
        if (address.empty()) continue;
        tell(at);
        shown += fmt::format("<a href={}>{}</a>", address, LocaleConfigManager::Harmless(address));
        told = at + address.size();
        // The loop searches from at + 1, so this makes it go on exactly behind the address.
        at = told - 1;
    }
    tell(reply.size());
    return shown;
}
