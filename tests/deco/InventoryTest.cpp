/*
 * Tests the rules of the inventory without its windows, on small tables written as text. The
 * fixture loads the tables, starts a save and then sets up the bag, in that order. The tests give
 * tiles, effects and letters through the bag and compare its answers with the storage behind it,
 * which they sometimes change directly to stand for other progress or older tables.
 */
#include <gmock/gmock.h>

#include "config/tables/MainDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A player with an empty bag. Groups 2, 3 and 5 are of one kind, 4 is of another.
class InventoryTest : public SaveTest {
protected:
    InventoryTest() {
        // The tables must be written before the configs are read, and the save must be started
        // before the bag is set up, because the bag keeps its state there.
        files["Configs/Home/globaldata"] =
            R"({"global": [{"Tile_To_Gem": 3}], "resource": [], "boosts": []})";
        files["Configs/Home/homedata_old"] = "{}";
        // Group 5 stands before group 3 on purpose, so the tests can tell the order of the numbers
        // from the order of the lines.
        files["Configs/Home/homedata"] = R"({"world": [{"worldID": 1}], "room": [{"roomID": 1}],
                       "tile": [{"id": 1, "type": 0, "styleID": "Fruit"},
                                {"id": 2, "type": 7, "styleID": "Toys", "skinID": 4},
                                {"id": 5, "type": 7, "styleID": "Shells"}, {"id": 3, "type": 7, "styleID": "Hats"},
                                {"id": 4, "type": 8, "styleID": "Birds"}],
                       "tileeffect": [{"id": 21, "type": 0}, {"id": 22, "type": 1}, {"id": 23, "type": 0}],
                       "room_reward": [{"id": 31, "content": "201,5", "roomResID": 4001, "nodeAmount": 1}]})";
        MainDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        Start();
        bag.Init();
    }

    void Add(int group, int count) {
        bag.AddTileByTileGroup(count, group, -1, BiEventRovanti::ITEM_CHANGE_REASON_SPIN);
    }
    static StorageInventory& Kept() { return Manager().GetStorage<StorageMain>()->InventoryData; }

    // Copies a stored list into a vector, which the matchers can compare and print.
    static std::vector<int> In(const StorageList<int>& list) { return {list.begin(), list.end()}; }

    InventorySubSystem bag;

private:
    Global<InGameLevelSubSystem> levels_;
    Global<UserData> purse_;
};

TEST_F(InventoryTest, TilesAreCollectedOneByOne) {
    // Nothing, or less than nothing, must not make the group count as new.
    Add(2, 0);
    Add(2, -3);
    EXPECT_THAT(In(Kept().NewTileList), IsEmpty());
    Add(2, 18);
    EXPECT_EQ(bag.GetTileProgressText(2), "18/20");
    EXPECT_TRUE(bag.CanGiveTileGroup(2, 2));
    EXPECT_FALSE(bag.CanGiveTileGroup(2, 3));
    // He has 18 of 20, so only 2 of the 25 asked for fit.
    EXPECT_EQ(bag.GiveTileNumber(2, 25), 2);

    // More than the 2 that are missing: the set is filled up to its last place, index 19, and
    // doesn't grow beyond it.
    Add(2, 25);
    EXPECT_TRUE(bag.IsTileDone(2));
    EXPECT_EQ(Kept().TileGroupInBag.Get(2)->TilesAlreadyGot[19], 100020);
    Add(2, 1);
    EXPECT_THAT(In(Kept().NewTileList), ElementsAre(2));
    EXPECT_THAT(In(Kept().FullTileList), ElementsAre(2)) << "it was completed once";
}

TEST_F(InventoryTest, WhatAGroupCantTakeGoesToTheNextOfItsKind) {
    // The second argument is filled in by the call. It stays 0 when no other group can take the
    // tiles.
    const auto next = [&](int group, int wanted) {
        int other = 0;
        bag.CanOtherTileGroupGive(group, other, wanted);
        return other;
    };
    EXPECT_EQ(next(2, 20), 3);
    Add(3, 1);
    // Group 3 has 1 of 20 now and takes 19 at most, so 20 tiles go on to group 5, while 19 still
    // go to group 3.
    EXPECT_EQ(next(2, 20), 5);
    EXPECT_EQ(next(2, 19), 3);
    EXPECT_EQ(next(5, 1), 0) << "never back to an earlier one";
    // No other group is of this kind, so the tiles turn into gems: 4 tiles at 3 gems each make 12.
    // A negative count gives nothing.
    EXPECT_EQ(bag.TransferTile2Other(4).count, 12);
    EXPECT_EQ(bag.TransferTile2Other(-4).count, 0);
}

TEST_F(InventoryTest, ALevelAlwaysHasFacesForItsTiles) {
    files["Settings/AtlasConfigController"] = "{}";
    // Whether a set can be shown depends on its atlas being there. Groups 2 and 3 have one here,
    // as has the first set.
    for (const char* atlas : {"Fruit", "Toys", "Hats"}) files[std::string("Atlases/") + atlas] = "{}";
    EXPECT_EQ(bag.CurTileAtlasName(), "Fruit");
    bag.SetCurTile(2);
    EXPECT_EQ(bag.CurTileAtlasName(), "Toys");
    EXPECT_EQ(Manager().GetStorage<StorageM3Game>()->IngameSkinID, 4);
    // A group that no table knows is reported and the earlier choice stays.
    bag.SetCurTile(77);
    Forgive(HasSubstr("77"));
    EXPECT_EQ(bag.CurTileID(), 2);

    // Written past the bag, so its answer has to come from the storage each time and not from
    // something it remembers.
    Kept().CurTileID = 3;  // Other progress has taken the place of this one.
    EXPECT_EQ(bag.CurTileAtlasName(), "Hats");
    files.erase("Atlases/Hats");  // It comes later.
    // Only the faces fall back to the first set. The choice itself is kept, so it takes effect
    // again as soon as the atlas has come.
    EXPECT_EQ(bag.CurTileAtlasName(), "Fruit");
    EXPECT_EQ(bag.CurTileID(), 3);
    files["Atlases/Hats"] = "{}";
    EXPECT_EQ(bag.CurTileAtlasName(), "Hats");
    Kept().CurTileID = 88;
    EXPECT_EQ(bag.CurTileAtlasName(), "Fruit");
    Forgive(HasSubstr("88"));
}

TEST_F(InventoryTest, ANewEffectIsUsedAtOnce) {
    // 21 and 23 are of one type and 22 is of the other. The last one given of each type is in use:
    // 23 and 22.
    for (const int effect : {21, 22, 23}) bag.GiveTileEffect(effect);
    EXPECT_EQ(bag.CurTileCrashEffectID(), 23);
    EXPECT_EQ(bag.CurTileTailEffectID(), 22);
    EXPECT_EQ(bag.GetTileEffectsInBag(TileEffectType::CrashEffect).size(), 2);
    bag.GiveTileEffect(21);
    Forgive(HasSubstr("21"));
    EXPECT_EQ(bag.CurTileCrashEffectID(), 23) << "he has chosen another since";
}

TEST_F(InventoryTest, LettersThatTheTablesNoLongerKnowAreLeftOut) {
    // Both letters are stored, which is why the count below is 2, but the list leaves out 99. The
    // second 31 is reported and not stored again.
    for (const int letter : {31, 99}) bag.ReceiveRoomLetter(letter);
    EXPECT_EQ(bag.GetAllLetters().size(), 1);
    bag.ReceiveRoomLetter(31);
    Forgive(HasSubstr("31"));
    EXPECT_EQ(Kept().ReceivedRoomLetter.Count(), 2);
}

TEST_F(InventoryTest, WonFurnitureIsListedWithItsRoom) {
    StorageHome& home = Manager().GetStorage<StorageMain>()->HomeData;
    // Three pieces are won, but only two are given a room. The one without is left out and
    // reported.
    for (const char* piece : {"400112_lute", "400201_lost", "400203_lamp"}) home.GainedNodeItems.Add(piece);
    home.NodeItemRoom.Set("400112_lute", 1);
    home.NodeItemRoom.Set("400203_lamp", 2);
    std::string listed;
    for (const auto& [piece, room] : bag.GetAllDecorNodes())
        listed += piece + ":" + std::to_string(room) + " ";
    EXPECT_EQ(listed, "400112_lute:1 400203_lamp:2 ");
    Forgive(HasSubstr("400201_lost"));
}

}  // namespace
