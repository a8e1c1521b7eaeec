/*
 * Turns configuration text into numbers, vectors and views. Parsing runs inside Logged, which
 * turns an exception into an error line and a fallback value, so one bad entry doesn't stop the
 * caller. Empty text for whole numbers and lists is no error and is not logged.
 */
#include "util/StringUtils.h"

#include <cctype>
#include <exception>

#include "util/DebugUtil.h"

namespace {

// What the reading gives, or, with an error line, what stands for a text that can't be read.
template <class F, class Value>
Value Logged(F read, Value otherwise) {
    try {
        return read();
    } catch (const std::exception& error) {
        DebugUtil::LogError(error.what());
        return otherwise;
    }
}

}  // namespace

int StringUtils::StringToInt(std::string_view text) {
    if (text.empty()) return 0;
    return Logged([&] { return Parse<int>(text); }, 0);
}

unsigned StringUtils::StringToUInt(std::string_view text) {
    if (text.empty()) return 0;
    return Logged([&] { return Parse<unsigned>(text); }, 0u);
}

std::vector<int> StringUtils::StringToIntList(std::string_view text) {
    std::vector<int> numbers;
    if (text.empty()) return numbers;
    // A part that can't be read still adds a 0, so the later numbers keep their positions.
    for (const std::string& part : Split(text, ',')) numbers.push_back(StringToInt(part));
    return numbers;
}

Vec3 StringUtils::StringToVector3(std::string_view text) {
    return Logged(
        [&] {
            const auto parts = Split(text, ',');
            // With fewer than three parts at() throws, and Logged gives the zero vector. Parts
            // after the third are ignored.
            return Vec3{Parse<float>(parts.at(0)), Parse<float>(parts.at(1)), Parse<float>(parts.at(2))};
        },
        Vec3{});
}

std::string StringUtils::UPPER_UNDERLINE_2_UpperCamelCase(std::string_view text) {
    std::string name;
    bool isFirst = true;
    for (const char c : text) {
        const auto letter = static_cast<unsigned char>(c);
        // Underscores are dropped and the letter after each is made large: "MAX_HP" gives "MaxHp".
        if (c != '_') name += char(isFirst ? std::toupper(letter) : std::tolower(letter));
        isFirst = c == '_';
    }
    return name;
}

bool StringUtils::ParsePosAndRot(std::string_view text, View& view) {
    view = {};
    const auto parts = Split(text, ';');
    if (parts.size() != 3) return false;
    return Logged(
        [&] {
            // Each vector logs its own errors and falls back to zero, so here only an unreadable
            // third part leads to false. The view then keeps the empty value set at the start.
            view = {StringToVector3(parts[0]), StringToVector3(parts[1]), Parse<float>(parts[2])};
            return true;
        },
        false);
}
