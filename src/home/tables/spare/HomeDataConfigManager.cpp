/*
 * Further lookups in the current tables alone, without the old ones: worlds, their last rooms, and
 * tile effects by type.
 */
#include "home/tables/HomeDataConfigManager.h"

#include "util/formats/FindRow.h"

const WorldDataJson* HomeDataConfigManager::GetWorld(int worldId) const {
    return FindRow(tables_.world, &WorldDataJson::worldID, worldId, "world {0} can't be found");
}

int HomeDataConfigManager::GetLastRoomId(int worldId) const {
    // A worldId of 0 or less is never looked up and gives -1 directly.
    const WorldDataJson* world = worldId > 0 ? GetWorld(worldId) : nullptr;
    return world && !world->roomID.empty() ? world->roomID.back() : -1;
}

std::vector<const TileEffectDataJson*> HomeDataConfigManager::GetTileEffects(TileEffectType type) const {
    return FindRows(tables_.tileeffect, &TileEffectDataJson::type, int(type));
}
