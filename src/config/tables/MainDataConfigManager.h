#pragma once

#include "engine/data/Fields.h"
#include "engine/system/Pending.h"
#include "framework/Singleton.h"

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
    FIELDS(GlobalDataJson, MoveSpeed, AlignSpeed, ItemScaleTo, ItemScaleDuration, HideScaleTo,
           HideScaleDuration, HideScaleToOneTime, HideScaleToZeroTime, LayerAppearDuration, LayerAppearDelay)

    // How long three alike take to vanish.
    float HideTime() const { return HideScaleDuration + HideScaleToOneTime + HideScaleToZeroTime; }
};

// The main table: global values, resources, props.
class MainDataConfigManager : public Singleton<MainDataConfigManager> {
public:
    void InitConfigs();

    const GlobalDataJson& GlobalConfig() const { return global_; }
    // So many seconds a table of the events stays good.
    int SeverActivityDataFetchCD() { return Pending("MainDataConfigManager::SeverActivityDataFetchCD", 0); }

private:
    friend class Singleton<MainDataConfigManager>;
    GlobalDataJson global_;
};
