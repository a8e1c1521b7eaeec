/*
 * Keeps the coin count in one entry of the wallet's Coin dictionary and announces what was
 * written.
 */
#include "storage/resources/CoinModel.h"

#include "core/events/EventDispatcher.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/ResourceEvents.h"

namespace {

// Each island could have coins of its own; there is only one.
constexpr const char* coinKey = "islandId_1";

}  // namespace

// Reading creates no entry; without one the answer is 0.
int CoinModel::CoinNumber() const {
    const auto coins = StorageManager::Instance().GetStorage<StorageTovel>()->Coin.Get(coinKey);
    return coins ? coins->GetValue() : 0;
}

void CoinModel::SetCoin(int num, bool disEvent) {
    const auto coins = StorageManager::Instance().GetStorage<StorageTovel>()->Coin.GetOrAdd(coinKey);
    const int before = coins->GetValue();
    coins->SetValue(num);
    // Read back, as the stored value may differ from num: from 50, SetCoin(-10) leaves 0, so Spent
    // gets 50.
    const int now = coins->GetValue();
    if (now < before) Spent(before - now);
    EventDispatcher::Instance().DispatchEvent(CoinChangedEvent(now, now - before, disEvent));
}
