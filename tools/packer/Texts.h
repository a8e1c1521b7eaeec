#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "config/localization/formats/LocaleTable.h"

namespace packer {

// A text of the game in all its languages, as it is written in content/texts:
//
//     "UI_button_ok": {"en": "OK", "de": "OK", "fr": "OK", ...}
struct Text {
    std::string key;
    std::map<std::string, std::string> words;  // By language.
    std::filesystem::path file;
};

// Reads all texts below a folder. Refused are a key that is given twice and a language that the game doesn't
// speak. A language that is still missing is not: "./test Texts" tells of all of them together.
std::vector<Text> ReadTexts(const std::filesystem::path& folder);

// Sorts them into the tables that the game reads, by path. The file decides the table: "loading.json" holds
// what can be seen before anything is installed, "story.json" what is told, "rooms/3.json" what is told in
// room 3.
std::map<std::string, LocaleRows> MakeLocaleTables(const std::filesystem::path& folder,
                                                   const std::vector<Text>& texts);

}  // namespace packer
