/*
 * Looks up the loading tips for each supported language ahead of time, then draws one at random.
 * LocaleConfigManager calls PickupLocale after each of its two loading steps, so the second call
 * replaces the tips with the words known by then.
 */
#include "config/localization/GameTextUtils.h"

#include <map>
#include <vector>

#include "config/localization/LocalizationManager.h"
#include "config/localization/formats/LocaleTable.h"
#include "util/CommonUtils.h"
#include "util/formats/RandomSource.h"

namespace {

constexpr const char* tips[] = {"&key.UI_tips_text1",  "&key.UI_tips_text2",  "&key.UI_tips_text3",
                                "&key.UI_tips_text4",  "&key.UI_tips_text5",  "&key.UI_tips_text6",
                                "&key.UI_tips_text7",  "&key.UI_tips_text8",  "&key.UI_tips_text9",
                                "&key.UI_tips_text10", "&key.UI_tips_text11", "&key.UI_tips_text12"};

std::map<std::string, std::vector<std::string>> localTipsDict;

}  // namespace

void GameTextUtils::PickupLocale() {
    localTipsDict.clear();
    for (const char* locale : supportedLocales)
        for (const char* tip : tips)
            localTipsDict[locale].push_back(LocalizationManager::Instance().GetLocalizedString(tip, locale));
}

std::string GameTextUtils::GetRandomTip() {
    // Without this, the lookup below would add an empty list, and there would be no tip to draw.
    if (localTipsDict.empty()) return {};
    const auto& texts = localTipsDict[LocalizationManager::Instance().GetCurrentLocale()];
    return texts[std::size_t(CommonUtils::GetRandomer().Draw(int(texts.size())))];
}
