#include "home/formats/HomeTable.h"

#include <fmt/format.h>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::HomeDataConfigPath, HomeTable);
const TableRegistration registerOldRooms{OldHomeTable::Path(), &Tables::Faults<OldHomeTable>};

// One amount for each resource.
void ReadAmounts(const LevelChestJson& row) {
    const std::vector<std::string> amounts = ReadParts(row.amount, '#');
    if (amounts.size() != ReadParts(row.resourceID, ',').size())
        throw std::invalid_argument("amount: one amount for each resource is expected");
    for (const std::string& amount : amounts) ReadColumn("amount", amount, ReadRange);
}

// Furniture has to be some that only a chest gives; what can be bought there would be given twice.
std::string FaultOfChest(const LevelChestJson& row, const TableCheck& check) {
    constexpr int ofPlaces = 1, ofPieces = 3;
    const char* furniture = row.type == ofPlaces   ? "place in a chest"
                            : row.type == ofPieces ? "piece to win"
                                                   : nullptr;
    for (const std::string& name : ReadParts(row.resourceID, ',')) {
        if (!furniture) {
            if (const std::string fault = FaultOfPresent(check, ReadNumber(name)); !fault.empty())
                return fault;
        } else if (!check.ThereIs(furniture, fmt::format("{}/{}", row.chestRoom, name))) {
            return fmt::format("resourceID: room {} has no {} {}", row.chestRoom, furniture, name);
        }
    }
    return {};
}

std::string FaultOfLetter(RoomRewardJson& row, const TableCheck& check) {
    const std::string fault = row.ParseContent();
    return fault.empty() ? FaultOfPresents(check, row.rewards, &RoomNodeReward::res_id) : fault;
}

// An effect that can't be seen, chosen or named is of no use to whoever wins it.
std::string WhatLacks(const TableCheck& check, const TileEffectDataJson& row) {
    for (const std::string& name : {row.res, row.preview_res})
        if (!check.ThereIs("template", TileEffectDataJson::FullEffectPath(name)))
            return fmt::format("there is no template of an effect \"{}\"", name);
    if (!check.ThereIs("sprite", "UICommonAtlas/" + row.icon))
        return fmt::format("icon: there is no \"{}\"", row.icon);
    return check.ThereIs("text", row.name) ? "" : fmt::format("name: there is no text \"{}\"", row.name);
}

}  // namespace

std::string OldHomeTable::Path() { return std::string(PathManager::HomeDataConfigPath) + "_old"; }

void HomeTable::Check(TableCheck& check) {
    CheckRows(check);
    check.NeedsRows(world, "world");
    check.NeedsRows(room, "room");
    check.NeedsRows(tile, "tile");
}

void HomeTable::CheckRows(TableCheck& check) {
    check.OneOfEach(world, &WorldDataJson::worldID);
    check.Rows(room_node, [](TableRoom_Node& row) { return row.Parse(); });
    check.OneOfEach(room_node, &TableRoom_Node::id);
    check.OneOfEach(room_itemtype, &TableRoom_ItemType::id);
    check.Rows(room_reward, [&](RoomRewardJson& row) { return FaultOfLetter(row, check); });
    check.OneOfEach(room_reward, &RoomRewardJson::id);
    check.Rows(nodeprice, [](NodePriceJson& row) { return row.Parse(); });
    check.OneOfEach(nodeprice, &NodePriceJson::id);
    check.Readable(levelchest, ReadAmounts);
    check.Rows(levelchest, [&](const LevelChestJson& row) { return FaultOfChest(row, check); });
    check.OneOfEach(levelchest, &LevelChestJson::id);
    check.OneOfEach(levelcount2chest, &LevelCount2ChestJson::levelCount);
    check.OneOfEach(tile, &TileDataJson::id);
    check.OneOfEach(skin, &SkinDataJson::id);
    check.OneOfEach(tileeffect, &TileEffectDataJson::id);
    check.Rows(tileeffect, [&check](const TileEffectDataJson& row) { return WhatLacks(check, row); });
}
