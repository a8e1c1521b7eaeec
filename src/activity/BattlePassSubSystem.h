#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// The season's track of rewards.
class BattlePassSubSystem : public GlobalSystem<BattlePassSubSystem> {
public:
    void Init() { Pending("BattlePassSubSystem::Init"); }
    // The player has won a level, which brings him forward; and one more of the main stream, which may begin
    // a pass.
    void LevelVictroy() { Pending("BattlePassSubSystem::LevelVictroy"); }
    void LevelPassed() { Pending("BattlePassSubSystem::LevelPassed"); }
    // Coins that the player has spent bring him forward.
    void CoinCost(int coins) { Pending("BattlePassSubSystem::CoinCost"); }
};
