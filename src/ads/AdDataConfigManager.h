#pragma once

#include <map>
#include <string>
#include <vector>

#include "ads/formats/AdTable.h"
#include "engine/system/Pending.h"
#include "framework/Singleton.h"
#include "storage/resources/ResData.h"

// The tables behind advertising: placements, limits and rewards. They are empty until their file is read.
class AdDataConfigManager : public Singleton<AdDataConfigManager> {
public:
    struct Tables {
        std::map<int, AdCommonDataJson> common;                      // By the kind of player,
        std::map<std::pair<int, std::string>, RvAdDataJson> videos;  // and the placement;
        std::map<int, ResData> bonus;                                // by their own number.
        std::map<int, SpinDataJson> spins;
        std::map<int, SpinRewardDataJson> spinRewards;
        std::map<int, PiggyBankDataJson> piggyBanks;
        std::vector<int> balloons;
        AdGlobalDataJson global;
        std::map<int, ControlDataJson> control;  // By the group of players.
        std::vector<LevelTrainDataJson> trains;
    } tables;

    void InitConfigs();
    // None for a kind of player that has no row.
    const AdCommonDataJson* GetCommonData(int userType) const;
    const RvAdDataJson* GetRVData(int userType, const std::string& placement) const;
    // A list of one reward, or of none.
    std::vector<ResData> GetBonus(int id) const;
    std::vector<ResData> GetBonuses(const std::vector<int>& ids) const;
    // A wheel, what one of its fields brings, and a piggy bank. None, with an error line, for an unknown
    // number.
    const SpinDataJson* GetSpin(int id) const;
    const SpinRewardDataJson* GetSpinReward(int id) const;
    const PiggyBankDataJson* GetPiggyBankData(int id) const;
    const AdGlobalDataJson& GlobalData() const { return tables.global; }
    // For the player's group; an empty row when it has none.
    ControlDataJson GetControlData() const;
    const std::vector<LevelTrainDataJson>& GetAllTrains() const { return tables.trains; }
    // The balloons that this player can meet.
    std::vector<int> GetBalloonCurrentUse() const { return tables.balloons; }
    // Which of the two shops whose goods cost videos there are.
    bool UseRVShop() const { return Pending("AdDataConfigManager::UseRVShop", false); }
    bool UseRVMarket() const { return Pending("AdDataConfigManager::UseRVMarket", false); }
    // Whether the wheel can be turned again for a video.
    bool UseReRollSpin() const { return GlobalData().Spin_RV_For_Reroll == 1; }

private:
    friend class Singleton<AdDataConfigManager>;
};
