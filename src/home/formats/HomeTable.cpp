/*
 * Registers the current and the old home table and checks their rows. CheckRows is common to both:
 * it parses text columns into fields, then looks at ranges, repeated ids and chests.
 * HomeTable::Check also demands chapters, rooms and tiles, which the old table may lack.
 */
#include "home/formats/HomeTable.h"

#include <algorithm>
#include <set>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "tilegame/progression/LevelChestData.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::HomeDataConfigPath, HomeTable);
const TableRegistration registerOldRooms{OldHomeTable::Path(), &Tables::Faults<OldHomeTable>};

// Furniture has to be some that only a chest gives; what can be bought there would be given twice.
void CheckChest(TableCheck& check, const LevelChestJson& row) {
    const auto type = LevelChestType(row.type);
    // The separators differ because a comma inside an amount belongs to a range. "201,101" gives
    // two things, and "100#5,10" gives the two amounts "100" and "5,10".
    const std::vector<std::string> things = ReadParts(row.resourceID, ','),
                                   amounts = ReadParts(row.amount, '#');
    check.Expect(amounts.size() == things.size(), "amount: one amount for each resource is expected");
    // Adds up the upper ends, so a range that starts at 0 is accepted as long as something can
    // come out.
    int most = 0;
    for (const std::string& amount : amounts) {
        const auto [smallest, largest] = ReadColumn("amount", amount, ReadRange);
        check.ExpectOfMakers(smallest >= 0, "amount: {} would take something away", smallest);
        most += largest;
    }
    check.ExpectOfMakers(most > 0, "amount: the chest would be empty");
    // Random chests name resources by number. Furniture is looked up by room and name together,
    // such as "4001/sofa", because the name alone doesn't say which room it stands in.
    for (const std::string& thing : things)
        if (type == LevelChestType::RandomChest)
            check.ExpectThere("resourceID", "present", ReadColumn("resourceID", thing, ReadNumber));
        else
            check.ExpectThere("resourceID",
                              type == LevelChestType::DecoChest ? "place in a chest" : "piece to win",
                              fmt::format("{}/{}", row.chestRoom, thing));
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
    // The rows are passed as changeable references, since parsing fills their derived fields in
    // place.
    check.Rows(room_node, [](TableRoom_Node& row) { row.Parse(); });
    check.Rows(room_reward, [&](RoomRewardJson& row) {
        row.ParseContent();
        ExpectPresents(check, "content", row.content);
    });
    check.Rows(nodeprice, [](NodePriceJson& row) { row.Parse(); });
    CheckChests(check);
    check.Within(tileeffect, {{"type", 0, 2, "it would never be shown"}});
    check.OneOfEach(world, &WorldDataJson::worldID);
    check.OneOfEach(room_node, room_itemtype, room_reward, nodeprice, levelchest, tile, skin, tileeffect);
}

// What lies in a chest that nobody meets is lost, and a level whose chest is missing has none.
void HomeTable::CheckChests(TableCheck& check) {
    check.Within(levelchest, {{"type", 1, 3, "it would never come"}});
    check.Rows(levelchest, [&](const LevelChestJson& row) { CheckChest(check, row); });
    check.OneOfEach(levelcount2chest, &LevelCount2ChestJson::levelCount);
    // The checks below follow references between the two chest tables and run for makers only.
    if (!check.IsForMakers()) return;

    std::set<int> coming;
    for (const LevelCount2ChestJson& row : levelcount2chest) coming.insert(row.levelChestID);
    // Fallbacks join the set only after this loop. Added earlier, a missing one would be reported
    // as a fault of levelcount2chest, though a row of levelchest names it. 0 stands for no chest
    // and is skipped.
    for (const int chest : coming)
        if (chest) check.ExpectRow("levelcount2chest: levelChestID", levelchest, chest);
    for (const LevelChestJson& row : levelchest) coming.insert(row.fallback);
    check.Rows(levelchest, [&](const LevelChestJson& row) {
        check.Expect(coming.contains(row.id), "id: no level brings this chest");
        // A fallback that has no row yields null here, and the type test below then passes, so
        // that one mistake isn't reported twice.
        const auto* fallback = row.fallback ? check.ExpectRow("fallback", levelchest, row.fallback) : nullptr;
        check.Expect(!fallback || LevelChestType(fallback->type) == LevelChestType::RandomChest,
                     "fallback: he may have this furniture");
    });
}
