#include "storage/resources/ResData.h"

#include <algorithm>

#include "util/StringUtils.h"

void ResNum::Init(const std::string& text) {
    const std::size_t comma = text.find(',');
    const int first = StringUtils::Parse<int>(std::string_view(text).substr(0, comma));
    const int second = comma == text.npos ? first : StringUtils::Parse<int>(std::string_view(text).substr(comma + 1));
    min = std::min(first, second);
    max = std::max(first, second);
}
