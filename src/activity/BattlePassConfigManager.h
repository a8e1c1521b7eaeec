/*
 * Keeps one shared object for the track's tables; InitConfigs only passes its own name to Pending.
 */
#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The tables of the season's track.
class BattlePassConfigManager : public Singleton<BattlePassConfigManager> {
public:
    void InitConfigs() { Pending("BattlePassConfigManager::InitConfigs"); }

private:
    friend class Singleton<BattlePassConfigManager>;
};
