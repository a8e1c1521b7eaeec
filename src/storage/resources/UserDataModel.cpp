/*
 * Keeps the amounts of props in the bag of StorageM3Game and holds no copy, so each call works on
 * the stored record itself.
 */
#include "storage/resources/UserDataModel.h"

#include <algorithm>

#include "core/events/EventDispatcher.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"

StorageDictionary<int, int>& UserDataModel::Bag() const {
    return StorageManager::Instance().GetStorage<StorageM3Game>()->Bag;
}

int UserDataModel::GetResourceAmount(int resourceId) const { return Bag().Get(resourceId); }

void UserDataModel::SetResourceAmount(int resourceId, int amount, bool disEvent) {
    const int before = GetResourceAmount(resourceId), now = std::max(amount, 0);
    Bag().Set(resourceId, now);
    // The amount is written either way; disEvent decides only whether anyone is told.
    if (!disEvent) return;
    auto data = std::make_shared<EventData>();
    // Listeners get these by position: the number, the amount now, the amount before.
    data->Integers = {resourceId, now, before};
    EventDispatcher::Instance().DispatchEvent("global_BagChanged", data);
}
