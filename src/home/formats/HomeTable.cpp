#include "home/formats/HomeTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"

namespace {

REGISTER_TABLE(PathManager::HomeDataConfigPath, HomeTable);

}  // namespace

void HomeTable::Check(TableCheck& check) {
    check.Rows(levelchest, [](const LevelChestJson& row) -> std::string {
        const bool fits = std::ranges::count(row.resourceID, ',') == std::ranges::count(row.amount, '#');
        return fits ? "" : "amount: one amount for each resource is expected";
    });
    check.OneOfEach(levelchest, &LevelChestJson::id);
    check.OneOfEach(levelcount2chest, &LevelCount2ChestJson::levelCount);
    check.OneOfEach(tile, &TileDataJson::id);
    check.OneOfEach(skin, &SkinDataJson::id);
    check.OneOfEach(tileeffect, &TileEffectDataJson::id);
}
