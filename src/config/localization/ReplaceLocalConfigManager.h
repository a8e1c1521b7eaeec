#pragma once

#include <vector>

#include "config/localization/formats/LocaleTable.h"
#include "framework/Singleton.h"

struct AddedI18nConfig;

// Words that take the place of the game's own. So far nobody hands any out.
class ReplaceLocalConfigManager : public Singleton<ReplaceLocalConfigManager> {
public:
    const LocaleLayer& GetLocaleConfigs() const { return localeConfigs; }

    // ---- Spare: the game does without these ----

    void AddedI18nConfigs(const std::vector<AddedI18nConfig>& rows);

private:
    friend class Singleton<ReplaceLocalConfigManager>;
    LocaleLayer localeConfigs;
};
