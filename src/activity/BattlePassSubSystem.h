#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// The season's track of rewards.
class BattlePassSubSystem : public GlobalSystem<BattlePassSubSystem> {
public:
    void Init() { Pending("BattlePassSubSystem::Init"); }
    // Coins that the player has spent bring him forward.
    void CoinCost(int coins) { Pending("BattlePassSubSystem::CoinCost"); }
};
