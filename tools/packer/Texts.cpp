/*
 * Reads the game's texts from a folder of JSON files and sorts them into one table for each
 * language and purpose. ReadTexts keeps with each text the file it came from; MakeLocaleTables
 * turns that file, relative to the same folder, into the table's path, so both must be given the
 * same folder.
 */
#include "Texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "Phrases.h"
#include "Sources.h"
#include "engine/data/Json.h"

namespace fs = std::filesystem;

namespace packer {

std::vector<Text> ReadTexts(const fs::path& folder) {
    std::vector<Text> texts;
    std::map<std::string, fs::path> known;
    const Phrases phrases(folder / "../phrases.json");
    Refused refused;
    const auto add = [&](const fs::path& file) {
        for (auto& [key, words] : ReadRecord<NamedList<std::map<std::string, std::string>>>(file)) {
            // emplace leaves the first file in place when the key is known, so the message can
            // name it. The text is still added, but ThrowIfAny keeps the list from being returned.
            const auto [first, isNew] = known.emplace(key, file);
            if (!isNew) refused.Add(file, key, "is also in " + first->second.string());
            for (const auto& [language, text] : words)
                if (std::ranges::find(supportedLocales, language) == supportedLocales.end())
                    refused.Add(file, key, fmt::format("there is no language \"{}\"", language));
            if (const auto japanese = words.find("jp"); japanese != words.end())
                japanese->second = phrases.Mark(japanese->second);
            texts.push_back({key, std::move(words), file});
        }
    };
    // Gathering file by file lets the others still be read when one is refused.
    for (const fs::path& file : FilesBelow(folder, ".json")) refused.Gather(file, "", [&] { add(file); });
    refused.ThrowIfAny();
    return texts;
}

// The table's path up to the language.
static std::string TableOf(const fs::path& file) {
    // These paths are relative to the folder of texts: "rooms/3.json" gives
    // "RoomRes/Locale/3/locale_story_", and the caller appends the language.
    if (file == "loading.json") return "Export/Configs/LocaleConfig/locale_loading_";
    if (file == "story.json") return "Configs/LocaleConfig/locale_story_";
    if (file.parent_path() == "rooms")
        return fmt::format("RoomRes/Locale/{}/locale_story_", file.stem().string());
    return "Configs/LocaleConfig/locale_";
}

std::map<std::string, LocaleRows> MakeLocaleTables(const fs::path& folder, const std::vector<Text>& texts) {
    std::map<std::string, LocaleRows> tables;
    for (const std::string locale : supportedLocales) {
        // Indexing creates the table, so these three exist for each language even when they stay
        // empty. "all others" is just a name that no rule in TableOf matches.
        for (const char* file : {"loading.json", "story.json", "all others"}) tables[TableOf(file) + locale];
        for (const Text& text : texts)
            if (const auto words = text.words.find(locale); words != text.words.end())
                tables[TableOf(fs::relative(text.file, folder)) + locale].push_back(
                    {text.key, words->second});
    }
    return tables;
}

}  // namespace packer
