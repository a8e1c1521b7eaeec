#pragma once

#include <vector>

#include "activity/pass/formats/BattlePassTable.h"
#include "framework/Singleton.h"
#include "storage/resources/ResData.h"

// A level of a pass with its rewards.
struct BattlePassLevelData {
    int level = 0;
    int exp = 0;  // Points from the beginning of the pass to here.
    std::vector<BattlePassBonusDataJson> free_rewards, paid_rewards;
};

struct BattlePassData {
    int id = 0;
    std::vector<BattlePassLevelData> Levels;
    int FullExp = 0;  // Points to the last level.
};

// The tables of the season's track. Whoever asks for something that isn't there gets none, after an error
// line. Pointers are good until the table is read anew.
class BattlePassConfigManager : public Singleton<BattlePassConfigManager> {
public:
    void InitConfigs();
    // Seasons without a year get the one in which they run, or come next.
    void UpdateSeasons();

    const std::vector<BattlePassControlDataJson>& GetBattlePassAllControl() const { return passes_; }
    const BattlePassControlDataJson* GetBattlePassControl(int id) const;
    const BattlePassData* GetBattlePass(int id) const;
    const BattlePassBonusDataJson* GetBonus(int id) const;
    const BattlePassExpDataJson* GetExpData(int id) const;
    BattlePassGlobalDataJson GlobalData() const {
        return table_.global.empty() ? BattlePassGlobalDataJson() : table_.global.front();
    }

    // A reward as windows show it, with its picture.
    static ResData ToResData(const BattlePassBonusDataJson& bonus);

private:
    friend class Singleton<BattlePassConfigManager>;
    std::vector<BattlePassBonusDataJson> GetBonuses(const std::vector<int>& ids) const;

    BattlePassTable table_;
    std::vector<BattlePassControlDataJson> passes_;
    std::vector<BattlePassData> tracks_;
};
