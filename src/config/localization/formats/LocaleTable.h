#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/data/Fields.h"
#include "engine/data/OrderedMap.h"

// The languages that the game speaks, by their short names.
inline constexpr std::array<const char*, 10> supportedLocales = {"en", "de", "fr", "pt", "es",
                                                                 "it", "ru", "kr", "jp", "zht"};

// A row of a table of words. Each language has tables of its own.
struct LocaleItemConfig {
    std::string Key;
    std::string Value;  // May refer to other words, "Hello, %{NAME}!", and have room for values, "%s coins".
    FIELDS(LocaleItemConfig, Key, Value)
};
using LocaleRows = std::vector<LocaleItemConfig>;

// The words of one language by their keys, and those of all languages.
using LocaleTexts = OrderedMap<std::string>;
using LocaleLayer = std::map<std::string, LocaleTexts>;
