#include "home/formats/HomeTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"

namespace {

REGISTER_TABLE(PathManager::HomeDataConfigPath, HomeTable);
const TableRegistration registerOldRooms{HomeTable::OldPath(), &Tables::Faults<HomeTable>};

}  // namespace

std::string HomeTable::OldPath() { return std::string(PathManager::HomeDataConfigPath) + "_old"; }

void HomeTable::Check(TableCheck& check) {
    check.OneOfEach(world, &WorldDataJson::worldID);
    check.Rows(room_node, [](TableRoom_Node& row) { return row.Parse(); });
    check.OneOfEach(room_node, &TableRoom_Node::id);
    check.OneOfEach(room_itemtype, &TableRoom_ItemType::id);
    check.Rows(room_reward, [](RoomRewardJson& row) { return row.ParseContent(); });
    check.OneOfEach(room_reward, &RoomRewardJson::id);
    check.Rows(nodeprice, [](NodePriceJson& row) { return row.Parse(); });
    check.OneOfEach(nodeprice, &NodePriceJson::id);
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
