#include "storage/resources/ResData.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace {

int ParseAmount(std::string_view text) {
    int number = 0;
    const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || rest != text.data() + text.size())
        throw std::invalid_argument("not an amount: " + std::string(text));
    return number;
}

}  // namespace

void ResNum::Init(const std::string& text) {
    const std::size_t comma = text.find(',');
    const int first = ParseAmount(std::string_view(text).substr(0, comma));
    const int second = comma == text.npos ? first : ParseAmount(std::string_view(text).substr(comma + 1));
    min = std::min(first, second);
    max = std::max(first, second);
}
