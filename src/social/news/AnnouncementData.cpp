/*
 * Looks up the words of an announcement by language, and passes what it finds through Harmless.
 */
#include "social/news/AnnouncementData.h"

#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "util/DebugUtil.h"

static std::string InHisLanguage(const std::map<std::string, std::string>& words, const std::string& id) {
    for (const std::string& locale :
         {LocalizationManager::Instance().GetCurrentLocale(), std::string("en")}) {
        if (const auto found = words.find(locale); found != words.end())
            return LocaleConfigManager::Harmless(found->second);
        DebugUtil::LogWarning("Has no {0} text in announcement {1}", locale, id);
    }
    // Neither language is there: the caller gets an empty text, and the log has a warning for both
    // tries.
    return {};
}

// With no titles at all, the id stands in for one.
std::string AnnouncementData::GetTitle() const {
    return title.empty() ? LocaleConfigManager::Harmless(id) : InHisLanguage(title, id);
}
std::string AnnouncementData::GetContent() const { return InHisLanguage(content, id); }
