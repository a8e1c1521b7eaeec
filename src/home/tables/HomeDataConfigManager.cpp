/*
 * Reads the home tables into memory and answers lookups of chests, skins and tiles from them.
 * InitConfigs fills the tables and builds the chest maps out of them, so it has to succeed before
 * a lookup can find a row. Lookups of chests can be answered by the old tables, while skins, tiles
 * and tile effects come from the current ones alone.
 */
#include "home/tables/HomeDataConfigManager.h"

#include <algorithm>

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

static std::map<int, LevelChestData> ChestsOf(const HomeTable& tables) {
    std::map<int, LevelChestData> chests;
    // The entry is made on first use of its id, so a second row with the same id runs Init on the
    // same entry again.
    for (const LevelChestJson& row : tables.levelchest) chests[row.id].Init(row);
    return chests;
}

bool HomeDataConfigManager::InitConfigs() {
    auto tables = Tables::Read<HomeTable>(PathManager::HomeDataConfigPath);
    // Nothing has been changed up to here, so a failed read leaves the earlier tables, chests and
    // room views as they were.
    if (!tables) return false;
    tables_ = std::move(*tables);
    chests_ = ChestsOf(tables_);
    ForgetRawRoomData();

    // The old tables may be absent: the result is still true, and old rows read before stay.
    if (auto oldTables = Tables::Read<OldHomeTable>(OldHomeTable::Path())) {
        oldTables_ = std::move(*oldTables);
        oldChests_ = ChestsOf(oldTables_);
    }
    return true;
}

const LevelChestData* HomeDataConfigManager::GetLevelChest(int id) const {
    if (id == 0) return nullptr;
    for (const Chests* chests : {&oldChests_, &chests_}) {
        // The old chests are passed over unless AdSubSystem wants them; when it does, an id that
        // both maps know is answered with the old chest.
        if (chests == &oldChests_ && !AdSubSystem::UseOldHomeData()) continue;
        if (const auto found = chests->find(id); found != chests->end()) return &found->second;
    }
    DebugUtil::LogError("Has no level chest {0}", id);
    return nullptr;
}

const LevelCount2ChestJson* HomeDataConfigManager::GetLevelCount2Chest(int levelCount) const {
    const auto* row = FindRow(Sets(), &HomeTable::levelcount2chest, &LevelCount2ChestJson::levelCount,
                              levelCount, "Can't find level count 2 chest data for {0}");
    // A row with a levelChestID of 0 is a known level without a chest, so it gives null too.
    return row && row->levelChestID ? row : nullptr;
}

const SkinDataJson* HomeDataConfigManager::GetSkin(int id) const {
    return FindRow(tables_.skin, id, "Can't find skin {0}");
}

const TileDataJson* HomeDataConfigManager::GetTileGroupData(int id) const {
    return FindRow(tables_.tile, id, "Can't find tile data {0}");
}

const TileDataJson* HomeDataConfigManager::GetDefaultTileGroup() const {
    const TileDataJson* found = FindRow(tables_.tile, &TileDataJson::type, 0);
    if (!found) DebugUtil::LogError("Can't find default tile");
    return found;
}

const TileEffectDataJson* HomeDataConfigManager::GetTileEffectData(int id) const {
    return FindRow(tables_.tileeffect, id, "Can't find tile effect {0}");
}

bool HomeDataConfigManager::IsTileSpriteAtlas(const std::string& atlasName) const {
    // The styleID may stand anywhere in the name: "wood" is found in "tiles_wood_1".
    return std::ranges::any_of(tables_.tile, [&](const TileDataJson& tiles) {
        return atlasName.find(tiles.styleID) != atlasName.npos;
    });
}
