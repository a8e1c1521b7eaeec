#include "util/StringExtension.h"

#include <charconv>
#include <stdexcept>
#include <string>

namespace {

// The number without blanks around it and separators within, and with its minus in front.
std::string Plain(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    const bool isNegative = text.starts_with('-') || text.ends_with('-');
    if (text.starts_with('-') || text.starts_with('+')) text.remove_prefix(1);
    if (text.ends_with('-') || text.ends_with('+')) text.remove_suffix(1);
    std::string plain = isNegative ? "-" : "";
    for (const char c : text)
        if (c != ',') plain += c;
    return plain;
}

template <class Number>
Number Read(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && rest == end ? number : Number{};
}

}  // namespace

template <class Number>
Number StringExtension::Whole(std::string_view text) {
    const std::string plain = Plain(text);
    const std::size_t point = plain.find('.');
    if (point != plain.npos && plain.find_first_not_of('0', point + 1) != plain.npos) return 0;
    return Read<Number>(std::string_view(plain).substr(0, point));
}
template std::uint8_t StringExtension::Whole(std::string_view text);
template std::int8_t StringExtension::Whole(std::string_view text);
template std::int16_t StringExtension::Whole(std::string_view text);
template std::uint16_t StringExtension::Whole(std::string_view text);
template std::int32_t StringExtension::Whole(std::string_view text);
template std::uint32_t StringExtension::Whole(std::string_view text);
template std::int64_t StringExtension::Whole(std::string_view text);
template std::uint64_t StringExtension::Whole(std::string_view text);

bool StringExtension::ToBool(std::string_view text) {
    std::string word;
    for (const char c : text)
        if (c != ' ') word += char(c | 0x20);  // In small letters.
    return word == "true";
}

double StringExtension::ToDouble(std::string_view text) { return Read<double>(Plain(text)); }

Colour StringExtension::HexToColor(std::string_view text) {
    Colour colour;
    if (!ReadColour("#" + std::string(text), colour))
        throw std::invalid_argument("not a colour: " + std::string(text));
    return colour;
}
