#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"
#include "storage/resources/CoinModel.h"

// The season's track of rewards.
class BattlePassSubSystem : public GlobalSystem<BattlePassSubSystem> {
public:
    BattlePassSubSystem() { CoinModel::Instance().Spent.Add(Bound(this, &BattlePassSubSystem::CoinCost)); }

    void Init() { Pending("BattlePassSubSystem::Init"); }
    // The player has won a level, which brings him forward; and one more of the main stream, which may begin
    // a pass.
    void LevelVictroy() { Pending("BattlePassSubSystem::LevelVictroy"); }
    void LevelPassed() { Pending("BattlePassSubSystem::LevelPassed"); }
    // Ends a pass whose time is up, and begins the next one.
    void UpdateBattlePass() { Pending("BattlePassSubSystem::UpdateBattlePass"); }
    // Whether it is time for a look at it; asking counts as having seen it.
    bool Time2PopUp() { return Pending("BattlePassSubSystem::Time2PopUp", false); }
    bool ShouldShowBattlePassBtn() { return Pending("BattlePassSubSystem::ShouldShowBattlePassBtn", false); }
    // The running pass, 0 for none; and the last one that ended.
    int CurBattlePassID() { return Pending("BattlePassSubSystem::CurBattlePassID", 0); }
    int FinishedBattlePassID() { return Pending("BattlePassSubSystem::FinishedBattlePassID", 0); }
    std::string GetCurBattlePassCountTimeText() {
        return Pending("BattlePassSubSystem::GetCurBattlePassCountTimeText", std::string());
    }
    // Coins that the player has spent bring him forward.
    void CoinCost(int coins) { Pending("BattlePassSubSystem::CoinCost"); }
};
