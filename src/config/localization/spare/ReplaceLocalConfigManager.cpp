/*
 * Files added texts by language and key, taking each language's words from its column of the row.
 */
#include "config/localization/ReplaceLocalConfigManager.h"

#include "config/localization/spare/AddedI18nConfig.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

const std::string& AddedI18nConfig::GetI18nString(const std::string& locale) const {
    // "zht" becomes "Zht", the name of its column. The column Key is left out, as it holds no
    // words. The cast below needs every field to be a std::string.
    const std::string column = CommonUtils::FirstCharToUpper(locale);
    for (const Field& field : TypeOf<AddedI18nConfig>().FieldsOf())
        if (field.name == column && column != "Key") return *static_cast<const std::string*>(field.In(this));
    return En;
}

void ReplaceLocalConfigManager::AddedI18nConfigs(const std::vector<AddedI18nConfig>& rows) {
    for (const AddedI18nConfig& row : rows) {
        for (const char* locale : supportedLocales) {
            // An empty column comes back empty, not as English, and is reported instead of stored.
            // A later row with the same key replaces the earlier text.
            const std::string& text = row.GetI18nString(locale);
            if (text.empty())
                DebugUtil::LogError("新增多语言 错误: {0},{1}, this new text is wrong", locale, row.Key);
            else
                localeConfigs[locale][row.Key] = text;
        }
    }
}
