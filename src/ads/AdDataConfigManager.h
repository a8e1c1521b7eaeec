#pragma once

#include <vector>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// What holds for one kind of player.
struct AdCommonDataJson {
    int balloonInterval = 0;  // Seconds between two balloons in a level.
    int balloonMaxCount = 0;  // Parcels that can be bought in a day.
};

// The tables behind advertising: placements, limits and rewards.
class AdDataConfigManager : public Singleton<AdDataConfigManager> {
public:
    void InitConfigs() { Pending("AdDataConfigManager::InitConfigs"); }
    // None, with an error line, for a kind of player that has no row.
    const AdCommonDataJson* GetCommonData(int userType) const {
        return Pending("AdDataConfigManager::GetCommonData", nullptr);
    }
    // The balloons that this player can meet.
    std::vector<int> GetBalloonCurrentUse() const {
        return Pending("AdDataConfigManager::GetBalloonCurrentUse", std::vector<int>());
    }
    // Whether there is a shop whose goods cost videos.
    bool UseRVShop() const { return Pending("AdDataConfigManager::UseRVShop", false); }

private:
    friend class Singleton<AdDataConfigManager>;
};
