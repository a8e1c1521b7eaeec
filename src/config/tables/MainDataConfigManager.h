#pragma once

#include <string>
#include <vector>

#include "config/tables/GlobalDataModule.h"
#include "config/tables/formats/GlobalTable.h"
#include "framework/Singleton.h"
#include "util/CommonUtils.h"

// The main table: global values, resources, props, reminders. The loading sequence reads it before anything
// else, and can read it again. Pointers to its rows are good until then.
class MainDataConfigManager : public Singleton<MainDataConfigManager> {
public:
    // False when the table is missing or of no use; the game can't go on without it. Then the old one stays.
    bool InitConfigs();

    // What holds for this player now. Before the table is read: a row without values.
    const GlobalDataJson& GlobalConfig() const { return global_.Values(); }
    // Where the picture of a resource is; both names are empty, after an error line, when that is unknown.
    CommonUtils::ResImage GetResourceImage(int id) const;
    static CommonUtils::ResImage GetImageData(const std::string& raw);
    // None, with an error line, when there is no such prop.
    const BoostDataJson* GetBoost(int id) const;
    std::vector<BoostDataJson> GetAllBoosts() const {
        return table_.boosts.value_or(std::vector<BoostDataJson>());
    }
    const std::vector<NotificationConfig>& GetAllNotification() const { return table_.pushnotification; }

    // ---- Spare: the game does without these ----

    std::vector<DailyBonusConfig> GetAllDailyBonus() const { return table_.dailybonus; }

private:
    friend class Singleton<MainDataConfigManager>;

    GlobalTable table_;
    GlobalDataModule global_;
};
