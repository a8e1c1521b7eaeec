#include "config/localization/LocaleConfigManager.h"

#include <fmt/format.h>

#include <optional>
#include <stdexcept>

#include "config/localization/GameTextUtils.h"
#include "config/localization/ReplaceLocalConfigManager.h"
#include "config/segmentation/ChangeableConfig.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

namespace {

// Texts may refer to texts that refer to texts, down to here; deeper references are shown as they are
// written.
constexpr int deepest = 8;

}  // namespace

// Words from outside get an invisible sign after every letter that would mean something in a text of ours,
// whoever looks at the text later: the search for references, the values that are filled in, the label.
std::string LocaleConfigManager::Harmless(std::string_view words) {
    constexpr std::string_view wordJoiner = "\u2060";
    std::string harmless;
    for (const char letter : words) {
        harmless += letter;
        if (std::string_view("%&<\\").find(letter) != std::string_view::npos) harmless += wordJoiner;
    }
    return harmless;
}

void LocaleConfigManager::LoadBakLocale() {
    if (loadedFromApp) return;
    AddTables(bakLocaleConfigs, "Export/Configs/LocaleConfig/locale_loading_",
              [](const std::string& locale, std::string table) {
                  return ChangeableConfig::Instance().AddChangeableConfig("locale_" + locale, table);
              });
    loadedFromApp = true;
    GameTextUtils::PickupLocale();
}

void LocaleConfigManager::InitConfigs() {
    const auto asItIs = [](const std::string&, std::string table) { return table; };
    AddTables(localeConfigs, "Configs/LocaleConfig/locale_", asItIs);
    AddTables(localeConfigs, "Configs/LocaleConfig/locale_story_", asItIs);
    const std::string name = StorageManager::Instance().GetStorage<StorageCommon>()->Name;
    if (!name.empty()) AddOrChangeKeyString("NAME", name);
    GameTextUtils::PickupLocale();
}

// A language without a whole table of its own uses the English one, so that the player reads something.
void LocaleConfigManager::AddTables(LocaleLayer& layer, const std::string& path, const Change& change) {
    std::optional<LocaleRows> english;
    for (const std::string locale : supportedLocales) {
        std::optional<LocaleRows> rows;
        try {
            const auto table = Resources::Read(path + locale, ResourceKind::Table);
            if (!table || table->empty()) throw std::runtime_error("the texts are missing");
            rows = Json::Read<LocaleRows>(*table);
            if (const std::string changed = change(locale, *table); changed != *table) Append(*rows, changed);
        } catch (const std::runtime_error& error) {
            DebugUtil::LogError("{0}{1}: {2}", path, locale, error.what());
        }
        if (locale == "en") english = rows;
        Add(layer[locale], rows ? *rows : english.value_or(LocaleRows()));
    }
}

// Of two rows with the same key the later one counts, so words that aren't changed stay. A text from afar
// that can't be read changes none.
void LocaleConfigManager::Append(LocaleRows& rows, std::string_view table) {
    try {
        const auto changed = Json::Read<LocaleRows>(table);
        rows.insert(rows.end(), changed.begin(), changed.end());
    } catch (const std::runtime_error& error) {
        DebugUtil::LogWarning("changed words: {0}", error.what());
    }
}

void LocaleConfigManager::Add(LocaleTexts& texts, const LocaleRows& rows) {
    for (const LocaleItemConfig& row : rows) {
        if (row.Key.empty())
            DebugUtil::LogError("key is {0}  value is {1}", row.Key, row.Value);
        else
            texts[row.Key] = row.Value;
    }
}

void LocaleConfigManager::AddLocaleConfig(const std::string& locale, std::string_view table) {
    if (table.empty()) return DebugUtil::LogError("AddLocaleConfig a empty string");
    try {
        Add(localeConfigs[locale], Json::Read<LocaleRows>(table));
    } catch (const JsonError& error) {
        DebugUtil::LogError("texts in {0}: {1}", locale, error.what());
    }
}

void LocaleConfigManager::AddRoomLocale(int resId) {
    for (const std::string locale : supportedLocales)
        if (const auto table = Resources::Read(
                fmt::format("RoomRes/Locale/{}/locale_story_{}", resId, locale), ResourceKind::Table))
            AddLocaleConfig(locale, *table);
}

void LocaleConfigManager::AddOrChangeKeyString(const std::string& key, const std::string& words) {
    for (auto texts = localeConfigs.begin(); texts != localeConfigs.end(); ++texts)
        texts->second[key] = Harmless(words);
}

bool LocaleConfigManager::TryGetLocalString(std::string_view key, const std::string& locale,
                                            std::string& text) const {
    const std::string* found = Find(std::string(key), locale);
    text = found ? Expand(*found, locale, 0) : std::string(key);
    return found;
}

const std::string* LocaleConfigManager::Find(const std::string& key, const std::string& locale) const {
    for (const LocaleLayer* layer :
         {&ReplaceLocalConfigManager::Instance().GetLocaleConfigs(), &localeConfigs, &bakLocaleConfigs}) {
        const auto texts = layer->find(locale);
        if (texts == layer->end()) continue;
        const auto text = texts->second.find(key);
        if (text != texts->second.end()) return &text->second;
    }
    return nullptr;
}

// "Hello, %{NAME}!" A name that nobody knows stands for itself.
std::string LocaleConfigManager::Expand(const std::string& text, const std::string& locale, int depth) const {
    if (depth == deepest) return text;
    std::string expanded;
    std::size_t begin = 0;
    while (true) {
        const std::size_t open = text.find("%{", begin), close = text.find('}', open + 3);
        if (open == text.npos || close == text.npos) return expanded + text.substr(begin);
        const std::string key = text.substr(open + 2, close - open - 2);
        const std::string* found = Find(key, locale);
        expanded += text.substr(begin, open - begin) + (found ? Expand(*found, locale, depth + 1) : key);
        begin = close + 1;
    }
}
