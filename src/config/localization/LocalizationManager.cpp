/*
 * Settles on the language of the game and delivers its texts, fonts and text looks. MatchLanguage
 * takes the saved language or derives one from the device, and SetCurrentLocale keeps and saves
 * it. A text request strips the key, asks LocaleConfigManager, turns written line breaks into real
 * ones and, where values are given, fills them in. Fonts, materials and rich text settings are
 * read on demand and kept under the names that FontName builds.
 */
#include "config/localization/LocalizationManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/localization/LanguageModel.h"
#include "config/localization/LocaleConfigManager.h"
#include "config/localization/formats/LocaleTable.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/system/Machine.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

namespace {

constexpr std::string_view mark = "&key";

// The key without what may stand around it.
std::string_view Bare(std::string_view key) {
    key = StringUtils::Trimmed(key);
    // One character more than the mark goes, the dot: "&key.UI_tips_text1" becomes
    // "UI_tips_text1". The minimum keeps a lone "&key" from being cut beyond its end.
    if (key.starts_with(mark)) key.remove_prefix(std::min(mark.size() + 1, key.size()));
    return key;
}

void BreakLines(std::string& text) {
    for (std::size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at) text.replace(at, 2, "\n");
}

// "LocaleFont_Zht SDF Title" in the folder of its language; without a look it is the font itself.
std::string FontName(const std::string& locale, const std::string& suffix = {}) {
    return fmt::format("LocaleFont_{} SDF{}{}", CommonUtils::FirstCharToUpper(locale),
                       suffix.empty() ? "" : " ", suffix);
}
std::string FontPath(const std::string& locale, const std::string& name) {
    return fmt::format("Export/Fonts/{}/{}", CommonUtils::FirstCharToUpper(locale), name);
}

template <class T>
std::optional<T> ReadLetters(const std::string& path) {
    // A text that can't be parsed is logged and then gives the same empty result as a missing one.
    try {
        if (const auto text = Resources::Read(path, ResourceKind::Styles)) return Json::Read<T>(*text);
    } catch (const JsonError& error) {
        DebugUtil::LogError("{0}: {1}", path, error.what());
    }
    return {};
}

}  // namespace

void LocalizationManager::MatchLanguage() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    if (IsSupported(std::string(saved->Locale))) {
        SetCurrentLocale(saved->Locale);
        return;
    }
    const std::string locale = GetSystemLanguage();
    // Both are written here because SetCurrentLocale saves nothing when the locale is already the
    // current one. A later choice through SetCurrentLocale leaves OrigLocale alone.
    saved->Locale = locale;
    saved->OrigLocale = locale;
    SetCurrentLocale(locale);
}

bool LocalizationManager::SetCurrentLocale(const std::string& locale) {
    if (locale == current_locale || !IsSupported(locale)) return false;
    current_locale = locale;
    LanguageModel::SetLocale(locale);
    return true;
}

std::string LocalizationManager::GetSystemLanguage() { return GetSystemLanguage(Machine::Language()); }

std::string LocalizationManager::GetSystemLanguage(std::string_view device) {
    // "de_DE.UTF-8" is cut to "de"; a name without any of these signs stays whole.
    const std::string_view language = device.substr(0, device.find_first_of("_-.@"));
    if (language == "ja") return "jp";
    if (language == "ko") return "kr";
    if (language == "zh") {
        const auto has = [&](std::string_view part) { return device.find(part) != device.npos; };
        // Script and region are sought in the whole device name: "zh_TW" gives "zht", "zh_CN"
        // gives "en".
        return has("Hant") || has("hant") || has("TW") || has("HK") || has("MO") ? "zht" : "en";
    }
    return IsSupported(language) ? std::string(language) : "en";
}

bool LocalizationManager::IsSupported(std::string_view locale) {
    return std::ranges::find(supportedLocales, locale) != supportedLocales.end();
}

std::string LocalizationManager::GetLocalizedString(std::string_view key) const {
    return GetLocalizedString(key, current_locale);
}

std::string LocalizationManager::GetLocalizedString(std::string_view key, const std::string& locale) const {
    std::string text;
    if (!Find(key, locale, text))
        DebugUtil::LogError("GetLocalString error, key = {0}, locale = {1}", key, locale);
    return text;
}

bool LocalizationManager::TryGetLocalizedString(std::string_view key, std::string& text) const {
    return Find(key, current_locale, text);
}

bool LocalizationManager::Find(std::string_view key, const std::string& locale, std::string& text) const {
    key = Bare(key);
    text = key;
    // An empty key counts as found, so a label without one logs no error.
    if (key.empty() || isForceShowKey) return true;
    const bool isFound = LocaleConfigManager::Instance().TryGetLocalString(key, locale, text);
    BreakLines(text);
    return isFound;
}

std::string LocalizationManager::GetLocalizedStringWithFormat(std::string_view key,
                                                              const std::string& value) const {
    return GetLocalizedStringWithFormats(key, {value});
}

std::string LocalizationManager::GetLocalizedStringWithFormats(std::string_view key,
                                                               const std::vector<std::string>& values) const {
    const std::string text = GetLocalizedString(key);
    // A text equal to its key, as for a bare key that is missing, goes back without values filled
    // in.
    return text == key ? text : Format(text, values);
}

// Puts the values in place of "%s" or "%S" from left to right: "%s of %S" with "3" and "5" gives
// "3 of 5". Inserted values aren't searched again, so a "%s" inside one stays. Placeholders beyond
// the last value stay as written, and surplus values are dropped.
std::string LocalizationManager::Format(std::string_view text, const std::vector<std::string>& values) {
    std::string filled;
    std::size_t begin = 0, value = 0;
    // Each step passes the sign and the character after it, so "%%s" is no placeholder and stays
    // as it is.
    for (std::size_t at = 0; value < values.size() && (at = text.find('%', at)) != text.npos; at += 2) {
        if (at + 1 == text.size()) break;
        if (text[at + 1] != 's' && text[at + 1] != 'S') continue;
        filled += text.substr(begin, at - begin);
        filled += values[value++];
        begin = at + 2;
    }
    filled += text.substr(begin);
    return filled;
}

const TextFont* LocalizationManager::GetLocaleFont(const std::string& locale) {
    const std::string name = FontName(locale);
    const auto [font, isNew] = m_CacheFont.try_emplace(name);
    // The entry exists before the reading, so a font that failed stays empty in the cache and
    // isn't read or logged again.
    if (isNew) font->second = ReadLetters<TextFont>(FontPath(locale, name));
    return font->second ? &*font->second : nullptr;
}

const std::string& LocalizationManager::GetLocaleMaterial(const std::string& locale,
                                                          const std::string& suffix) {
    const std::string name = FontName(locale, suffix);
    const auto [material, isNew] = m_CacheMaterial.try_emplace(name);
    const std::string path = FontPath(locale, name);
    // A missing material is remembered too, as an empty path.
    if (isNew && Resources::Exists(path, ResourceKind::Styles)) material->second = path;
    return material->second;
}

RichTextSettingParam LocalizationManager::GetLocaleParam(const std::string& locale,
                                                         const std::string& suffix) {
    // All supported languages load together at the first call; as long as that yields no settings,
    // the next call tries again.
    if (RichTextSettingDic.empty()) LoadRichTextSettings();
    const auto found = RichTextSettingDic.find(FontName(locale, suffix));
    if (found != RichTextSettingDic.end()) return found->second;
    DebugUtil::LogError("{0} ### GetSettingParam Error ### {1}", locale, suffix);
    return {};
}

void LocalizationManager::LoadRichTextSettings() {
    for (const char* locale : supportedLocales) {
        const std::string path = "Export/Fonts/RichText Settings " + CommonUtils::FirstCharToUpper(locale);
        // An m_name must equal what FontName builds for its language and look, or GetLocaleParam
        // won't find it. Of two equal names the later one counts.
        if (const auto settings = ReadLetters<RichTextSettings>(path))
            for (const RichTextSettingParam& param : settings->m_list)
                RichTextSettingDic[param.m_name] = param;
    }
}
