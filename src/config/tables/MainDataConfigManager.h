#pragma once

#include <vector>

#include "engine/data/Fields.h"
#include "engine/system/Pending.h"
#include "framework/Singleton.h"
#include "util/CommonUtils.h"

// The constants that the whole game is tuned with.
struct GlobalDataJson {
    // Tiles, in units a second: on their way to a seat, and along the row.
    float MoveSpeed = 0, AlignSpeed = 0;
    // A touched tile grows to this size in these seconds.
    float ItemScaleTo = 1, ItemScaleDuration = 0;
    // Three alike: squeeze, spring back, shrink away.
    float HideScaleTo = 1, HideScaleDuration = 0, HideScaleToOneTime = 0, HideScaleToZeroTime = 0;
    // The layers of a new board, one after the other.
    float LayerAppearDuration = 0, LayerAppearDelay = 0;
    // Levels cost energy. It comes back by so much after so many seconds, up to the most that a player can
    // have; diamonds buy all of it at once. Until the table is read it doesn't come back.
    int MaxUserEnergy = 5, EnergyRefillTime = 0, EnergyRefillAmount = 0, EnergyGemPrice = 0;
    int ItemCDTime = 0;  // So many milliseconds after a prop the next one is refused.
    int ReviveCost = 0;  // Diamonds for each new chance in a level.
    int Level_Coin = 0;  // For winning one.
    int Max_Level_Limit = 0, Loop_Level_Group = 0;  // After so many levels this group comes again and again.
    float InGameHint1Time = 0;                      // Idle seconds until a level gives a hint.
    FIELDS(GlobalDataJson, ItemCDTime, ReviveCost, Level_Coin, Max_Level_Limit, Loop_Level_Group,
           InGameHint1Time, MoveSpeed, AlignSpeed, ItemScaleTo, ItemScaleDuration, HideScaleTo,
           HideScaleDuration, HideScaleToOneTime, HideScaleToZeroTime, LayerAppearDuration, LayerAppearDelay,
           MaxUserEnergy, EnergyRefillTime, EnergyRefillAmount, EnergyGemPrice)

    // How long three alike take to vanish.
    float HideTime() const { return HideScaleDuration + HideScaleToOneTime + HideScaleToZeroTime; }
};

// A prop of the levels.
struct BoostDataJson {
    int id = 0;          // The number of its resource.
    int initAmount = 0;  // So many a new player has.
    FIELDS(BoostDataJson, id, initAmount)
};

// The main table: global values, resources, props.
class MainDataConfigManager : public Singleton<MainDataConfigManager> {
public:
    void InitConfigs();

    const GlobalDataJson& GlobalConfig() const { return global_; }
    const std::vector<BoostDataJson>& GetAllBoosts() const { return boosts_; }
    // Where the picture of a resource is.
    CommonUtils::ResImage GetResourceImage(int id) const {
        return Pending("MainDataConfigManager::GetResourceImage", CommonUtils::ResImage{});
    }
    // So many seconds a table of the events stays good.
    int SeverActivityDataFetchCD() { return Pending("MainDataConfigManager::SeverActivityDataFetchCD", 0); }

private:
    friend class Singleton<MainDataConfigManager>;
    GlobalDataJson global_;
    std::vector<BoostDataJson> boosts_;
};
