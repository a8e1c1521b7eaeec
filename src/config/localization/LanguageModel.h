#pragma once

#include <string>

// The languages as the player chooses among them, each by its own name: he may have landed in one that he
// can't read.
class LanguageModel {
public:
    // "Deutsch" for "de"; empty for an unknown one.
    static std::string NameOf(const std::string& locale);
};
