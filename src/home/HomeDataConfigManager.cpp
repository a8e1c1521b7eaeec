/*
 * Reads the home's tables into maps keyed by id, or by level count, and answers lookups from them.
 * InitConfigs has to run first, as the maps are empty until then. Most getters share Find, which
 * logs a missing key and returns null; what they hand out are pointers into the maps.
 */
#include "home/HomeDataConfigManager.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

template <class Row>
static std::map<int, Row> ByKey(const std::vector<Row>& rows, int Row::*key) {
    // emplace keeps what is there, so of two rows with the same key the first one counts.
    std::map<int, Row> sorted;
    for (const Row& row : rows) sorted.emplace(row.*key, row);
    return sorted;
}

template <class Row>
static const Row* Find(const std::map<int, Row>& rows, int id, const char* error) {
    const auto found = rows.find(id);
    if (found != rows.end()) return &found->second;
    DebugUtil::LogError(error, id);
    return nullptr;
}

void HomeDataConfigManager::InitConfigs() {
    const auto table = Tables::Read<HomeTable>(PathManager::HomeDataConfigPath);
    // Leaves before anything is cleared: a failed read keeps the earlier rows and the pointers to
    // them.
    if (!table) return;
    Pending("HomeDataConfigManager: rooms and furniture");

    chests_.clear();
    for (const LevelChestJson& row : table->levelchest) chests_[row.id].Init(row);
    countChests_ = ByKey(table->levelcount2chest, &LevelCount2ChestJson::levelCount);
    tiles_ = ByKey(table->tile, &TileDataJson::id);
    skins_ = ByKey(table->skin, &SkinDataJson::id);
    tileEffects_ = ByKey(table->tileeffect, &TileEffectDataJson::id);
}

const LevelChestData* HomeDataConfigManager::GetLevelChest(int id) const {
    return id ? Find(chests_, id, "Has no level chest {0}") : nullptr;
}

const LevelCount2ChestJson* HomeDataConfigManager::GetLevelCount2Chest(int levelCount) const {
    const auto* row = Find(countChests_, levelCount, "Can't find level count 2 chest data for {0}");
    // A row with chest 0 means that nothing can be won and leaves no error line; a missing row
    // does.
    return row && row->levelChestID ? row : nullptr;
}

const SkinDataJson* HomeDataConfigManager::GetSkin(int id) const {
    return Find(skins_, id, "Can't find skin {0}");
}

const TileDataJson* HomeDataConfigManager::GetTileGroupData(int id) const {
    return Find(tiles_, id, "Can't find tile data {0}");
}

const TileDataJson* HomeDataConfigManager::GetDefaultTileGroup() const {
    // The map goes by rising id, so among several groups of type 0 the smallest id wins.
    for (const auto& [id, tiles] : tiles_)
        if (tiles.type == 0) return &tiles;
    DebugUtil::LogError("Can't find default tile");
    return nullptr;
}

const TileEffectDataJson* HomeDataConfigManager::GetTileEffectData(int id) const {
    return Find(tileEffects_, id, "Can't find tile effect {0}");
}

bool HomeDataConfigManager::IsTileSpriteAtlas(const std::string& atlasName) const {
    // A styleID anywhere within the name is enough.
    return std::ranges::any_of(
        tiles_, [&](const auto& entry) { return atlasName.find(entry.second.styleID) != atlasName.npos; });
}
