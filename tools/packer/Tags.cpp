/*
 * Finds tags, attributes and numbers by plain text search. ForEachTag and Attribute hand out views
 * into the text they were given, so that text must outlive them.
 */
#include "Tags.h"

#include <cctype>
#include <cstdlib>
#include <cstring>

namespace packer {

std::string_view Attribute(std::string_view tag, std::string_view name) {
    // The name must follow a blank or a colon and lead to a quote: `width` is passed over in
    // `stroke-width="2"`.
    for (std::size_t at = tag.find(name); at != tag.npos; at = tag.find(name, at + 1)) {
        const std::size_t quote = tag.find_first_not_of("= \t\n", at + name.size());
        if (!std::strchr(" \t\n:", tag[at - 1]) || quote == tag.npos || !std::strchr("\"'", tag[quote]))
            continue;
        return tag.substr(quote + 1, tag.find(tag[quote], quote + 1) - quote - 1);
    }
    return {};
}

void ForEachTag(const std::string& text, std::string_view element,
                const std::function<void(std::string_view tag)>& visit) {
    const std::string start = "<" + std::string(element);
    for (std::size_t at = text.find(start); at != text.npos; at = text.find(start, at + 1))
        if (std::isspace(static_cast<unsigned char>(text[at + start.size()])))
            visit(std::string_view(text).substr(at, text.find('>', at) - at));
}

std::vector<float> Numbers(std::string_view text) {
    std::string rest(text);
    for (char& letter : rest)
        if (letter == ',') letter = ' ';
    std::vector<float> numbers;
    const char* at = rest.c_str();
    // When no number follows, strtof leaves `end` at `at`, but its 0 has been pushed by then;
    // pop_back removes it. "1,2" pushes 1, 2, 0.
    for (char* end; numbers.push_back(std::strtof(at, &end)), end != at; at = end) {
    }
    numbers.pop_back();
    return numbers;
}

}  // namespace packer
