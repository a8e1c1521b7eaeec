#include "home/formats/HomeTable.h"

#include <algorithm>
#include <set>

#include "config/tables/formats/TableReader.h"
#include "engine/objects/Geometry.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::HomeDataConfigPath, HomeTable);
const TableRegistration registerOldRooms{OldHomeTable::Path(), &Tables::Faults<OldHomeTable>};

// Furniture has to be some that only a chest gives; what can be bought there would be given twice.
void CheckChest(TableCheck& check, const LevelChestJson& row) {
    constexpr int ofPlaces = 1, ofResources = 2;
    const std::vector<std::string> things = ReadParts(row.resourceID, ','),
                                   amounts = ReadParts(row.amount, '#');
    check.Expect(amounts.size() == things.size(), "amount: one amount for each resource is expected");
    int most = 0;
    for (const std::string& amount : amounts) {
        const auto [smallest, largest] = ReadColumn("amount", amount, ReadRange);
        check.ExpectOfMakers(smallest >= 0, "amount: {} would take something away", smallest);
        most += largest;
    }
    check.ExpectOfMakers(most > 0, "amount: the chest would be empty");
    const char* kind = row.type == ofPlaces ? "place in a chest" : "piece to win";
    for (const std::string& thing : things)
        if (row.type == ofResources)
            ExpectPresent(check, "resourceID", ReadColumn("resourceID", thing, ReadNumber));
        else
            check.Expect(check.ThereIs(kind, fmt::format("{}/{}", row.chestRoom, thing)),
                         "resourceID: room {} has no {} {}", row.chestRoom, kind, thing);
}

void CheckSkin(TableCheck& check, const SkinDataJson& row) {
    const auto expectSprite = [&](const char* column, std::string sprite) {
        std::ranges::replace(sprite, ',', '/');
        check.Expect(sprite.empty() || check.ThereIs("sprite", sprite), "{}: there is no sprite \"{}\"",
                     column, sprite);
    };
    expectSprite("ui_bg", row.ui_bg);
    expectSprite("ui_bg1", row.ui_bg1);
    expectSprite("ui_bg2", row.ui_bg2);
    expectSprite("pause_img", row.pause_img);
    const auto expectColour = [&](const char* column, const std::string& text) {
        Colour colour;
        check.ExpectOfMakers(text.empty() || ReadColour("#" + text, colour), "{}: it is no colour", column);
    };
    expectColour("uilevelinfo_text", row.uilevelinfo_text);
    expectColour("texthint", row.texthint);
    expectColour("closeColor", row.closeColor);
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
    const auto expectNone = [&](const std::string& fault) { check.Expect(fault.empty(), "{}", fault); };
    check.Rows(room_node, [&](TableRoom_Node& row) { expectNone(row.Parse()); });
    check.OneOfEach(room_node, &TableRoom_Node::id);
    check.OneOfEach(room_itemtype, &TableRoom_ItemType::id);
    check.Rows(room_reward, [&](RoomRewardJson& row) {
        expectNone(row.ParseContent());
        ExpectPresents(check, "content", row.content);
    });
    check.OneOfEach(room_reward, &RoomRewardJson::id);
    check.Rows(nodeprice, [&](NodePriceJson& row) { expectNone(row.Parse()); });
    check.OneOfEach(nodeprice, &NodePriceJson::id);
    CheckChests(check);
    check.OneOfEach(tile, &TileDataJson::id);
    check.Rows(skin, [&](const SkinDataJson& row) { CheckSkin(check, row); });
    check.OneOfEach(skin, &SkinDataJson::id);
    check.Within(tileeffect, {{"type", 0, 2, "it would never be shown"}});
    check.OneOfEach(tileeffect, &TileEffectDataJson::id);
}

// What lies in a chest that nobody meets is lost, and a level whose chest is missing has none.
void HomeTable::CheckChests(TableCheck& check) {
    constexpr int ofResources = 2;
    check.Within(levelchest, {{"type", 1, 3, "it would never come"}});
    check.Rows(levelchest, [&](const LevelChestJson& row) { CheckChest(check, row); });
    check.OneOfEach(levelchest, &LevelChestJson::id);
    check.OneOfEach(levelcount2chest, &LevelCount2ChestJson::levelCount);
    if (!check.IsForMakers()) return;

    std::set<int> coming;
    for (const LevelCount2ChestJson& row : levelcount2chest) coming.insert(row.levelChestID);
    for (const LevelChestJson& row : levelchest) coming.insert(row.fallback);
    for (const int chest : coming)
        check.Expect(!chest || FindRow(levelchest, chest), "levelchest: there is no chest {}", chest);
    check.Rows(levelchest, [&](const LevelChestJson& row) {
        check.Expect(coming.contains(row.id), "no level brings this chest");
        const LevelChestJson* fallback = FindRow(levelchest, row.fallback);
        check.Expect(!fallback || fallback->type == ofResources,
                     "fallback: he may have this furniture already");
    });
}
