/*
 * Cuts and reads short texts. Parse trims its text before reading and throws on failure, whereas
 * StringToColor logs and still returns a colour.
 */
#include "util/StringUtils.h"

#include <stdexcept>

#include "engine/data/NumberIn.h"
#include "engine/system/Http.h"
#include "util/DebugUtil.h"

std::string_view StringUtils::Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\f\v";
    const std::size_t begin = text.find_first_not_of(blanks);
    // Without this a text of nothing but blanks would reach substr with npos and throw.
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

std::string StringUtils::EscapePathForAddress(std::string_view path) {
    std::string escaped;
    // Splitting first keeps the slashes out of Http::Escape, which sees just the names between
    // them.
    for (const std::string& part : Split(path, '/'))
        escaped += (escaped.empty() ? "" : "/") + Http::Escape(part);
    return escaped;
}

template <class Number>
Number StringUtils::Parse(std::string_view text) {
    std::string_view digits = Trimmed(text);
    const bool hasPlus = digits.starts_with('+');
    if (hasPlus) digits.remove_prefix(1);
    // Left to itself the reading would take "+-5", and "nan" for a price.
    const bool isWrong = (hasPlus && digits.starts_with('-')) || digits.find_first_of("nN") != digits.npos;
    // "inf" is refused like "nan", as it has an n as well. Both kinds of failure end in the one
    // throw below.
    const auto number = isWrong ? std::nullopt : NumberIn<Number>(digits);
    if (!number) throw std::invalid_argument("not a number: \"" + std::string(text) + "\"");
    return *number;
}
// The template's body is in this file alone, so a further number type needs its own line here, or
// its callers won't link.
template int StringUtils::Parse(std::string_view text);
template unsigned StringUtils::Parse(std::string_view text);
template std::int64_t StringUtils::Parse(std::string_view text);
template float StringUtils::Parse(std::string_view text);
template double StringUtils::Parse(std::string_view text);

std::vector<std::string> StringUtils::Split(std::string_view text, char separator) {
    // Starting with one empty part keeps the count right: "a,,b" gives three parts, and an empty
    // text gives one empty part.
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == separator)
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

Colour StringUtils::StringToColor(std::string_view text) {
    Colour colour;
    // The "#" is put on here, so the text has to come without it.
    if (!ReadColour("#" + std::string(text), colour)) DebugUtil::LogError("not a colour: \"{0}\"", text);
    return colour;
}
