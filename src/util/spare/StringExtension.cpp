/*
 * Reads numbers, truth values and colours from loosely written text. Plain takes out separators
 * and moves a sign from the end to the front, then Read settles the sign and parses. A number that
 * can't be read becomes 0, while a colour that can't be read throws.
 */
#include "util/StringExtension.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/data/NumberIn.h"
#include "util/StringUtils.h"

namespace {

// Blanks and a sign before it are allowed. Left to itself the reading would take two signs, and words such as
// "inf".
template <class Number>
Number Read(std::string_view text) {
    text = StringUtils::Trimmed(text);
    const bool isNegative = text.starts_with('-');
    // Trimmed again, so that "- 5" reads as -5.
    if (isNegative || text.starts_with('+')) text = StringUtils::Trimmed(text.substr(1));
    // What follows the sign must begin with a digit or a point. This turns away empty text too, as
    // the search then finds nothing.
    if (text.find_first_of("0123456789.") != 0) return {};
    // The sign goes back on before parsing instead of negating afterwards: -128 fits eight bits,
    // but 128 doesn't.
    const std::string plain = (isNegative ? "-" : "") + std::string(text);
    return NumberIn<Number>(plain).value_or(Number{});
}

// The number without separators, and with its sign in front.
std::string Plain(std::string_view text) {
    std::string plain(StringUtils::Trimmed(text));
    std::erase(plain, ',');
    // Brings the last character to the front: "1,234-" has become "1234-" and ends as "-1234".
    if (plain.ends_with('-') || plain.ends_with('+')) std::ranges::rotate(plain, std::prev(plain.end()));
    return plain;
}

}  // namespace

template <class Number>
Number StringExtension::Whole(std::string_view text) {
    const std::string plain = Plain(text);
    const std::size_t point = plain.find('.');
    // Only zeros may follow the point: "12.00" gives 12, but "12.50" gives 0 and is not rounded.
    if (point != plain.npos && plain.find_first_not_of('0', point + 1) != plain.npos) return 0;
    return Read<Number>(std::string_view(plain).substr(0, point));
}
// The template's body is in this source file, so other sources can link only to the types listed
// here.
template std::int8_t StringExtension::Whole(std::string_view text);
template std::int16_t StringExtension::Whole(std::string_view text);
template std::uint16_t StringExtension::Whole(std::string_view text);
template std::int32_t StringExtension::Whole(std::string_view text);
template std::uint32_t StringExtension::Whole(std::string_view text);
template std::int64_t StringExtension::Whole(std::string_view text);
template std::uint64_t StringExtension::Whole(std::string_view text);

bool StringExtension::ToBool(std::string_view text) {
    std::string word;
    for (const char c : StringUtils::Trimmed(text)) word += char(c | 0x20);  // In small letters.
    return word == "true";
}

// Goes straight to Read, so separators and a sign at the end are not taken care of here.
std::uint8_t StringExtension::ToByte(std::string_view text) { return Read<std::uint8_t>(text); }
float StringExtension::ToFloat(std::string_view text) { return Read<float>(text); }

double StringExtension::ToDouble(std::string_view text) {
    std::string amount(StringUtils::Trimmed(text));
    // Brackets mean a negative amount: "($1,234.50)" becomes "-$1,234.50", then "- 1,234.50"
    // without the currency, and is read as -1234.5.
    if (amount.starts_with('(') && amount.ends_with(')')) amount = "-" + amount.substr(1, amount.size() - 2);
    for (const std::string_view currency : {"¤", "$", "€", "£", "¥"})
        if (const std::size_t at = amount.find(currency); at != amount.npos)
            amount.replace(at, currency.size(), " ");
    return Read<double>(Plain(amount));
}

Colour StringExtension::HexToColor(std::string_view text) {
    Colour colour;
    // The text is expected without its "#", which is put in front here.
    if (!ReadColour("#" + std::string(text), colour))
        throw std::invalid_argument("not a colour: " + std::string(text));
    return colour;
}
