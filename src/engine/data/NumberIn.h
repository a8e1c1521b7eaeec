#pragma once

#include <charconv>
#include <optional>
#include <string_view>
#include <system_error>

// The number that a text is from its first sign to its last; none for anything else, nor for one that is too
// large. `form` is the base of a whole number: 16 reads "ff".
template <class Number, class... Form>
std::optional<Number> NumberIn(std::string_view text, Form... form) {
    Number number{};
    const char* const end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number, form...);
    return read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}
