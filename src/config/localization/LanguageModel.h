#pragma once

#include <map>
#include <string>

// A language as the player chooses it, by its own name: he may have landed in one that he can't read.
struct Language {
    std::string LKey;        // "de"
    std::string DisStr;      // "Deutsch"
    bool IsEnabled = false;  // Whether the game speaks it.
};

// The languages of the players, and which of them the player has.
class LanguageModel {
public:
    // All that have a name here, by their short names.
    static std::map<std::string, Language> GetCfg();
    // "Deutsch" for "de"; empty for an unknown one.
    static std::string NameOf(const std::string& locale) { return GetCfg()[locale].DisStr; }

    // Saves the language that the player has chosen.
    static void SetLocale(const std::string& locale);

    // ---- Spare: the game does without these ----

    // The language that the player has saved, and that of his device when he first played; English until
    // there is one.
    static std::string GetLocale();
    static std::string GetOrigLLocale();
};
