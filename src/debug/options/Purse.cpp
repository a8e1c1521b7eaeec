// What the player has.

#include "activity/pass/BattlePassSubSystem.h"
#include "debug/options/DebugOptions.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"

namespace {

using BiEventRovanti::ITEM_CHANGE_REASON_DEBUG;

// Changes the player's balances at a press. Set overwrites an amount, so two presses for 100000
// coins still leave 100000, whereas Add gives a reward on top of what is there, under the debug
// reason. Energy partly goes through EnergyModel instead, both for the 100 points and for ending
// the unlimited time.
void Set(ResourceId resource, int amount) { UserData::Instance().SetRes(resource, amount); }
void Add(ResourceId resource, int amount) {
    UserData::Instance().Give({RewardOf(resource, amount)}, {ITEM_CHANGE_REASON_DEBUG});
}

// Timed resources are counted in seconds: 3600 is the hour of unlimited energy and 60 the minute
// without ads.
const DebugOption options[] = {
    {"_100000_Coin", "10万Coin", [] { Set(ResourceId::Coin, 100000); }},
    {"_10000_Diamond", "1万Diamond", [] { Set(ResourceId::Diamond, 10000); }},
    {"_100_Energy", "100体力", [] { EnergyModel::Instance().AddEnergy(100, ITEM_CHANGE_REASON_DEBUG); }},
    {"_10_Revive", "10复活", [] { Set(ResourceId::RESOURCE_ITEM_REVIVE_ID, 10); }},
    {"ClearCoin", "清空Coin", [] { Set(ResourceId::Coin, 0); }},
    {"ClearEnergy", "清空体力", [] { Set(ResourceId::Energy, 0); }},
    {"ClearCash", "清空钻石", [] { Set(ResourceId::Diamond, 0); }},
    {"ClearRemove", "清空灯泡", [] { Set(ResourceId::RESOURCE_ITEM_MATCH_ID, 0); }},
    {"ClearRevive", "清空复活", [] { Set(ResourceId::RESOURCE_ITEM_REVIVE_ID, 0); }},
    {"_Add_Infinite_Energy", "+1小时无限体力", [] { Add(ResourceId::infinity_energy, 3600); }},
    {"_Clear_Infinite_Energy", "清空无限体力",
     [] { EnergyModel::Instance().SetEnergyUnlimitedTimeDirectly(0); }},
    {"_Add_NoAd_1m", "1分钟无广告", [] { Set(ResourceId::RemoveAdWithTime, 60); }},
    {"_Add_100_Pumpkin", "100复活节蛋", [] { Add(ResourceId::EasterEgg, 100); }},
    {"_Add_50_BP_EXP", "50BP经验", [] { BattlePassSubSystem::Instance().DebugAddExp(); }},
    {"_No_Pumpkin", "清空复活节蛋", [] { Set(ResourceId::EasterEgg, 0); }},
    {"_No_ValentineFlower", "清空情人节花", [] { Set(ResourceId::ValentineFlower, 0); }},
    {"_No_Bell", "清空铃铛", [] { Set(ResourceId::ChristmastBell, 0); }},
};
// Objects of one file are initialised in the order of their definition, so the table has to stand
// above the section that takes it.
const DebugOptions purse("背包 Currency", options);

}  // namespace
