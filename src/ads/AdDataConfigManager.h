#pragma once

#include <string>
#include <vector>

#include "ads/formats/AdTable.h"
#include "framework/Singleton.h"
#include "storage/resources/ResData.h"

// The tables behind advertising: placements, limits and rewards, and what the shops for videos have. All rows
// are here, for every group of players; whoever asks gets those of the group that the player is in now. Rows
// are good until the table is read anew.
class AdDataConfigManager : public Singleton<AdDataConfigManager> {
public:
    AdTable table;  // Empty until its file is read.

    void InitConfigs();
    // Takes a document of the server in place of the table, all of it or nothing: it has to have the same
    // version, each section, and a row for this player. Whether it did.
    bool InitConfigsByText(const std::string& text);

    // ---- By the player's group; none when there is no such row ----

    const AdCommonDataJson* GetCommonData(int userType) const;
    const RvAdDataJson* GetRVData(int userType, const std::string& placement) const;
    // What a video brings this player there: one thing, or none.
    std::vector<ResData> GetVideoBonus(const std::string& placement) const;
    const InterstitialAdDataJson* GetInterstitialData(int userType, const std::string& placement) const;
    // These answer an empty row when there is none for this player.
    const AdCommonDataJson& GetPlayerData() const;
    const ControlDataJson& GetControlData() const;
    // The balloons that this player can meet.
    const std::vector<int>& GetBalloonCurrentUse() const { return GetPlayerData().ballonOpen; }
    // Which of the two shops whose goods cost videos there are.
    bool UseRVShop() const { return GetControlData().UseRVShop(); }
    bool UseRVMarket() const { return GetControlData().UseRVMarket(); }

    // ---- For everybody ----

    // A list of one reward, or of none.
    std::vector<ResData> GetBonus(int id) const;
    std::vector<ResData> GetBonuses(const std::vector<int>& ids) const;
    // These answer none, with an error line, for an unknown number.
    const SpinDataJson* GetSpin(int id) const;
    const SpinRewardDataJson* GetSpinReward(int id) const;
    const PiggyBankDataJson* GetPiggyBankData(int id) const;
    const RVShopListDataJson* GetRVShopList(int id) const;
    const RVShopResDataJson* GetRVShopReward(int id) const;
    const RVMarketPositionDataJson* GetRVMarketPositionData(int id) const;
    const RVMarketBonusDataJson* GetRVMarketBonus(int id) const;
    const AdGlobalDataJson& GlobalData() const;
    const std::vector<LevelTrainDataJson>& GetAllTrains() const { return table.leveltrain; }
    // Whether the wheel can be turned again for a video.
    bool UseReRollSpin() const { return GlobalData().Spin_RV_For_Reroll == 1; }

private:
    friend class Singleton<AdDataConfigManager>;
};
