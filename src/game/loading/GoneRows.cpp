#include "game/loading/GoneRows.h"

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"

// The tables name in the log what they don't have. Here that happens once, and not at each tile that would be
// drawn.

namespace {

StorageMain& Progress() { return *StorageManager::Instance().GetStorage<StorageMain>(); }

// Goes back to none.
template <class Number, class Find>
void ForgetGone(Number& chosen, const Find& find) {
    if (chosen != 0 && !find(chosen)) chosen = 0;
}

template <class Find>
void ForgetGone(StorageList<int>& news, const Find& find) {
    const auto isGone = [&](int number) { return !find(number); };
    if (std::ranges::any_of(news, isGone)) news.RemoveAll(isGone);
}

void ReplaceTiles() {
    const auto& tables = HomeDataConfigManager::Instance();
    const auto tiles = [&](int id) { return tables.GetTileGroupData(id) != nullptr; };
    const auto effect = [&](int id) { return tables.GetTileEffectData(id) != nullptr; };
    StorageInventory& saved = Progress().InventoryData;
    ForgetGone(saved.NewTileList, tiles);
    ForgetGone(saved.FullTileList, tiles);
    ForgetGone(saved.CurTileTailEffect, effect);
    ForgetGone(saved.CurTileClickEffect, effect);
    ForgetGone(saved.CurTileCrashEffect, effect);
    ForgetGone(saved.CurTileID, tiles);
    ForgetGone(StorageManager::Instance().GetStorage<StorageM3Game>()->IngameSkinID,
               [&](int id) { return tables.GetSkin(id) != nullptr; });
    InventorySubSystem::Instance().Init();  // Without any tiles he gets those that everybody begins with.
}

// Without a row for his group and his kind there is no wheel for a player, no gift and no offer.
void ReplaceGroups() {
    const auto& tables = AdDataConfigManager::Instance();
    StorageAdData& saved = Progress().AdData;
    ForgetGone(saved.PlatformGroup, [&](int group) {
        return std::ranges::count(tables.table.common, group, &AdCommonDataJson::platform) > 0;
    });
    ForgetGone(saved.UserGroup, [&](int kind) { return tables.GetCommonData(kind) != nullptr; });
}

// What is in it goes over to the one that has its place now.
void ReplacePiggyBank() {
    const auto& tables = AdDataConfigManager::Instance();
    StorageAdData& saved = Progress().AdData;
    if (saved.CurPiggyID == 0 || tables.GetPiggyBankData(saved.CurPiggyID)) return;
    const std::vector<int>& banks = tables.GetPlayerData().piggyBankList;
    const auto place = std::size_t(saved.CurPiggyBankIndex);
    saved.CurPiggyID = place < banks.size() ? banks[place] : 0;
}

// He has won something, so he gets another prize.
void ReplaceWheel() {
    const int prize = Progress().Spin.WaitingPrize;
    if (prize != 0 && !AdDataConfigManager::Instance().GetSpinReward(prize))
        AdSubSystem::Instance().TurnSpin(AdSubSystem::SpinType::Again);
}

}  // namespace

void ReplaceGoneRows() {
    ReplaceTiles();
    ReplaceGroups();
    ReplacePiggyBank();
    ReplaceWheel();
}
