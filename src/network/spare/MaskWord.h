#pragma once

#include <string>
#include <string_view>
#include <vector>

// The words that nobody should have to read, in whatever letter case, and how they are covered.
class MaskWord {
public:
    static void SetWord(std::string_view word);
    static void SetWords(const std::vector<std::string>& words);
    // Whether a text is free of them.
    static bool Check(std::string_view text);
    // The text with each of their letters covered. Where two begin alike, the longer one goes.
    static std::string Format(std::string_view text, char mask = '*');
};
