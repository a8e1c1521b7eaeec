#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "config/localization/formats/LocaleTable.h"
#include "framework/Singleton.h"

// Keeps the game's words: for each language a table from key to text, in layers. Those of the loading screen
// come with the program and are read before anything else; the others lie above them. Ask LocalizationManager
// for a text.
class LocaleConfigManager : public Singleton<LocaleConfigManager> {
public:
    // Reads the words of the loading screen, once.
    void LoadBakLocale();
    // Reads all others, and learns the player's name.
    void InitConfigs();
    // Adds a table: [{"Key": "NAME", "Value": "Anna"}, ...]
    void AddLocaleConfig(const std::string& locale, std::string_view table);
    // Adds what is told in a room, where it has a story.
    void AddRoomLocale(int resId);
    // Gives a key words from outside in all languages, such as the player's name. Nothing in them means
    // anything to the game: no reference, no placeholder, no colour.
    void AddOrChangeKeyString(const std::string& key, const std::string& words);

    // Words from outside that no key has, made as harmless as those.
    static std::string Harmless(std::string_view words);

    // A text with what it refers to: "Hello, %{NAME}!". When the key is missing, it is the text, and this is
    // false.
    bool TryGetLocalString(std::string_view key, const std::string& locale, std::string& text) const;

    // ---- Spare: the game does without these ----

    const LocaleTexts& GetAllByLocale(const std::string& locale) const;

private:
    friend class Singleton<LocaleConfigManager>;
    // Gives another table to lay over this one, or the same.
    using Change = std::function<std::string(const std::string& locale, std::string table)>;

    static void AddTables(LocaleLayer& layer, const std::string& path, const Change& change);
    static void Append(LocaleRows& rows, std::string_view table);
    static void Add(LocaleTexts& texts, const LocaleRows& rows);
    const std::string* Find(const std::string& key, const std::string& locale) const;
    std::string Expand(const std::string& text, const std::string& locale, int depth) const;

    LocaleLayer localeConfigs, bakLocaleConfigs;
    bool loadedFromApp = false;
};
