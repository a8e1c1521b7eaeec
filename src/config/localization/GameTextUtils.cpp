#include "config/localization/GameTextUtils.h"

#include "config/localization/LocaleConfigManager.h"
#include "tilegame/progression/formats/RandomSource.h"
#include "util/CommonUtils.h"

std::string GameTextUtils::GetRandomTip() {
    const auto& tips = LocaleConfigManager::Instance().LoadingTips();
    return tips.empty() ? "" : tips[CommonUtils::GetRandomer().Draw(int(tips.size()))];
}
