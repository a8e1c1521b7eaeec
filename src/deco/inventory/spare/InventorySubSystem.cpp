/*
 * Finds the picture of an item in the tile set in use, and the rooms to which the gained pieces of
 * decoration belong.
 */
#include "deco/inventory/InventorySubSystem.h"

#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/DebugUtil.h"

const Sprite* InventorySubSystem::GetCurTileItemSprite(int itemId, bool vertical) const {
    return GetTileItemSprite(CurTileID(), itemId, vertical);
}

std::vector<InventorySubSystem::DecorInInventory> InventorySubSystem::GetAllDecorNodes() const {
    const StorageHome& home = StorageManager::Instance().GetStorage<StorageMain>()->HomeData;
    std::vector<DecorInInventory> pieces;
    for (const std::string& id : home.GainedNodeItems) {
        // A piece without a room is logged and left out, so the result can be shorter than
        // GainedNodeItems.
        if (home.NodeItemRoom.Contains(id))
            pieces.push_back({id, home.NodeItemRoom.Get(id)});
        else
            DebugUtil::LogError("Can'f find gaind item {0}'s room record", id);
    }
    return pieces;
}
