#include "activity/pass/BattlePassSubSystem.h"

#include "activity/pass/formats/BattlePassTable.h"
#include "engine/system/Pending.h"
#include "shop/Delivery.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"

StorageBattlePass& BattlePassSubSystem::Saved() {
    return StorageManager::Instance().GetStorage<StorageMain>()->BattlePassData;
}

BattlePassSubSystem::BattlePassSubSystem() {
    CoinModel::Instance().Spent.Add(Bound(this, &BattlePassSubSystem::CoinCost));
}

void BattlePassSubSystem::Init() { Pending("BattlePassSubSystem::Init"); }

int BattlePassSubSystem::CurBattlePassID() const { return Saved().CurBattlePassID; }
int BattlePassSubSystem::FinishedBattlePassID() const { return Saved().LastBattlePassID; }

void BattlePassSubSystem::UpdateBattlePass() { Pending("BattlePassSubSystem::UpdateBattlePass"); }
void BattlePassSubSystem::TryActivateBattlePass() { Pending("BattlePassSubSystem::TryActivateBattlePass"); }

Ref<StorageOneBattlePass> BattlePassSubSystem::GetBattlePassStorage(int id) {
    return Saved().BattlePassData.GetOrAdd(id);
}

void BattlePassSubSystem::LevelPassed() { Pending("BattlePassSubSystem::LevelPassed"); }
void BattlePassSubSystem::LevelVictroy() { Pending("BattlePassSubSystem::LevelVictroy"); }
void BattlePassSubSystem::CoinCost(int) { Pending("BattlePassSubSystem::CoinCost"); }
void BattlePassSubSystem::ExpSourceActivate(BattlePassExpType, int) {
    Pending("BattlePassSubSystem::ExpSourceActivate");
}
void BattlePassSubSystem::DebugAddExp() { Pending("BattlePassSubSystem::DebugAddExp"); }

bool BattlePassSubSystem::HasGoldenSide(int) { return Pending("BattlePassSubSystem::HasGoldenSide", false); }
PassReward BattlePassSubSystem::StateOf(int, int, PassSide) {
    return Pending("BattlePassSubSystem::StateOf", PassReward::Ahead);
}
std::vector<ResData> BattlePassSubSystem::TakeReward(int, int, PassSide) {
    return Pending("BattlePassSubSystem::TakeReward", std::vector<ResData>());
}
std::vector<ResData> BattlePassSubSystem::TakeFinalReward(int) {
    return Pending("BattlePassSubSystem::TakeFinalReward", std::vector<ResData>());
}
Delivery BattlePassSubSystem::GoldenSideOf(int) {
    return Pending("BattlePassSubSystem::GoldenSideOf", Delivery());
}

bool BattlePassSubSystem::Time2PopUp() { return Pending("BattlePassSubSystem::Time2PopUp", false); }
bool BattlePassSubSystem::ShouldShowBattlePassBtn() {
    return Pending("BattlePassSubSystem::ShouldShowBattlePassBtn", false);
}
std::string BattlePassSubSystem::GetCurBattlePassCountTimeText() const {
    return Pending("BattlePassSubSystem::GetCurBattlePassCountTimeText", std::string("--:--"));
}
