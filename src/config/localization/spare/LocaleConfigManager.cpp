/*
 * Hands out all texts of one language, or an empty table and an error line for an unknown one.
 */
#include "config/localization/LocaleConfigManager.h"

#include "util/DebugUtil.h"

const LocaleTexts& LocaleConfigManager::GetAllByLocale(const std::string& locale) const {
    // Static, because the reference that is returned must outlive the call.
    static const LocaleTexts none;
    const auto texts = localeConfigs.find(locale);
    if (texts != localeConfigs.end()) return texts->second;
    DebugUtil::LogError("Can't find locale string for {0}", locale);
    return none;
}
