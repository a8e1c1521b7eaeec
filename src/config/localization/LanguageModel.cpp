/*
 * Builds the list of languages under their own names and saves the player's choice. The names are
 * fixed here, while supportedLocales decides which are enabled;
 * LocalizationManager::SetCurrentLocale checks a locale before it hands it to SetLocale.
 */
#include "config/localization/LanguageModel.h"

#include "config/localization/formats/LocaleTable.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

std::map<std::string, Language> LanguageModel::GetCfg() {
    static const std::map<std::string, Language> all = [] {
        std::map<std::string, Language> languages;
        // The list takes its element type from the first entry, so the one at the front must stay
        // a spelled-out std::pair.
        for (const auto& [locale, name] : {std::pair("en", "English"),
                                           {"fr", "Français"},
                                           {"de", "Deutsch"},
                                           {"pt", "Português"},
                                           {"es", "Español"},
                                           {"it", "Italiano"},
                                           {"id", "Bahasa Indonesia"},
                                           {"ru", "Русский"},
                                           {"vi", "Tiếng Việt"},
                                           {"tr", "Türkçe"},
                                           {"th", "ภาษาไทย"},
                                           {"jp", "日本語"},
                                           {"kr", "한국어"},
                                           {"zh", "简体中文"},
                                           {"zht", "繁體中文"},
                                           {"hi", "हिन्दी"},
                                           {"nl", "Nederlands"},
                                           {"ms", "Bahasa Melayu"},
                                           {"ar", "العربية"}})
            languages[locale] = {locale, name};
        // A supported locale without a name above would get an entry here too, enabled but with
        // empty LKey and DisStr.
        for (const char* locale : supportedLocales) languages[locale].IsEnabled = true;
        return languages;
    }();
    // Callers get a copy, so the lookup with [] in NameOf can add an unknown locale without
    // touching the shared map.
    return all;
}

void LanguageModel::SetLocale(const std::string& locale) {
    if (const auto saved = StorageManager::Instance().GetStorage<StorageCommon>()) saved->Locale = locale;
}
