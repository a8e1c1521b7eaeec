/*
 * Gives goods to a player and checks what he really receives, what is stored and which errors are
 * reported. GoodsText turns a line such as "101,5#2,1" into rewards and back, so a case reads as
 * goods in and goods out. The big table is one story: earlier rows fill the energy, the tile sets
 * and the effects which later rows find full or owned, so its rows can't be reordered or removed
 * on their own.
 */
#include <gmock/gmock.h>

#include "config/tables/MainDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "shop/Delivery.h"
#include "shop/PurchaseItem.h"
#include "shop/formats/IapTable.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/Reward.h"
#include "support/Rooms.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

namespace {

constexpr auto reason = BiEventRovanti::ITEM_CHANGE_REASON_SPIN;

// He is in room 1, lacks two energies, and has 18 tiles of the first of two sets.
class GiveTest : public SaveTest {
protected:
    // The members, bag among them, are made before this body runs, so the tiles can go in as its
    // last step, once tables and storage are ready.
    GiveTest() {
        // The limits that the cases count with: energy stops at 5, and a tile turned into gems is
        // worth 3.
        files["Configs/Home/globaldata"] =
            R"({"global": [{"MaxUserEnergy": 5, "Tile_To_Gem": 3}], "resource": [], "boosts": []})";
        MainDataConfigManager::Instance().InitConfigs();
        Start();
        SmallHome::ReadTables({{400101, R"("node_Constraint": [0])"}},
                              R"("tile": [{"id": 100101, "type": 1}, {"id": 100102, "type": 1}],
                                                 "tileeffect": [{"id": 2, "type": 1}])");
        RoomManager::Instance().InitStorage();
        EnergyModel::Instance().SetEnergy(3);
        bag.AddTileByTileGroup(18, 100101, -1, reason);
    }

    static UserData& Purse() { return UserData::Instance(); }

    SmallHome home{{{400101, R"("node_Constraint": [0])"}}};
    Global<InventorySubSystem> bag;

private:
    Global<InGameLevelSubSystem> levels_;
};

// Goods and what he really gets, both as payments and notes write them.
TEST_F(GiveTest, WhateverItIsHeGetsAndHearsWhatHasComeOfIt) {
    // A set holds 20 tiles. With 18 there, five bring two; the next one opens the second set,
    // where 19 of twenty paid ones fit and the last becomes 3 gems. Once both are full, four tiles
    // become 4 x 3 = 12 gems. Energy goes from 3 to 5, so four bring two, then none; paid ones
    // become 1200 of 302 instead.
    const struct {
        const char *goods, *given, *error = "";
        bool isPaid = false;
    } cases[] = {
        {"101,5#2,1#49904,3#777,2", "101,5#2,1#49904,3#777,2",
         "Unknown itemchange bi item 777"},  // Counted, whether tables know it or not.
        {"302,600#701,60#700,1", "302,600#701,60#700,1"},
        {"301,4", "301,2"},
        {"301,4", ""},
        {"301,4", "302,1200", "", true},  // Time, which he has room for.
        {"101,0#101,-5#201,7", "201,7", "0 of 101 is no present\n-5 of 101 is no present"},
        {"100101,5", "100101,2"},  // As many as fit,
        {"100101,1", "100102,1"},  // in the next set when this one is full.
        {"100102,20", "100102,19#101,3", "", true},
        {"100101,4", "101,12"},
        {"100999,2", "101,6", "Can't find tile data 100999"},
        {"2,0,effect", "2,0,effect"},
        {"2,0,effect", "", "Give exist tile effect 2"},
        {"9,0,effect", "", "Can't find tile effect 9"},
        {"sofa,1,piece", "sofa,1,piece"},
        {"sofa,1,piece", "", "directly give item sofa already give to player"},
        {"400101,1,room", "400101,1,room"},
        {"400201,2,room#101,1", "101,1", "place 400201 is in room 2, which isn't open"},
        {"400201,2,room", "400201,2,room", "", true},  // It waits there.
        {"400301,3,room#101,1", "101,1",
         "Can't find highest room for 3\nCan't find data for room 3\n"
         "a present failed: the tables don't know this room",
         true},
    };
    for (const auto& [goods, given, error, isPaid] : cases) {
        EXPECT_EQ(
            GoodsText::Write(Purse().Give(GoodsText::Read(goods), {.reason = reason, .isPaid = isPaid})),
            given);
        // Compared for each row, so a row without an error text also shows that nothing was
        // reported.
        EXPECT_EQ(Errors(), error) << goods;
    }
    // The gems in the order of the rows: 5 given outright, 3 for the paid tile left over, 12 and 6
    // for tiles without a place, and 1 beside each of the two rooms that were refused.
    EXPECT_EQ(Purse().GetRes(ResourceId::Diamond), 5 + 3 + 12 + 6 + 1 + 1);
    // The number 2 names a resource in the first row and an effect further down; only the first
    // may count here.
    EXPECT_EQ(Purse().GetRes(ResourceId::RESOURCE_ITEM_MATCH_ID), 1) << "effect 2 is no magnet";
    EXPECT_EQ(EnergyModel::Instance().EnergyNumber(), 5);
    EXPECT_TRUE(bag.IsTileDone(100101) && bag.IsTileDone(100102));
    EXPECT_TRUE(bag.IsTileEffectOwned(2));
    EXPECT_TRUE(Manager().GetStorage<StorageMain>()->HomeData.GainedNodeItems.Contains("sofa"));
    for (const auto& [room, place] : {std::pair(1, 400101), {2, 400201}})
        EXPECT_TRUE(RoomData(room).IsNodeUnlocked(place)) << place;
}

TEST_F(GiveTest, AProductBringsTilesAndSaysWhatHasComeOfThem) {
    // The second set is still empty in this test: 20 of the 22 tiles fit, and the other two become
    // 2 x 3 = 6 gems, although the first set has room for two.
    const ProductDataJson toys{
        .bundleItemList = {100102, 201}, .bundleItemCountList = {22, 50}, .product_id = "toys"};
    Delivery delivery;
    delivery.Give(PurchaseItem(toys));
    EXPECT_EQ(GoodsText::Write(delivery.given), "100102,20#101,6#201,50");
}

// A prop for latecomers has the same reason as what a new game begins with.
TEST_F(GiveTest, OnlyTheBeginningOfHisGameIsntHisOwnDoing) {
    constexpr auto begins = BiEventRovanti::ITEM_CHANGE_REASON_GAMEINIT;
    const auto deeds = [] { return Common().Deeds.Get(); };
    const auto before = deeds();
    // The same reason is used twice. With isPlayed false the deeds stay as they were; with
    // isPlayed left at its default they go up.
    Purse().Give({RewardOf(ResourceId::Coin, 1)}, {.reason = begins, .isPlayed = false});
    EXPECT_EQ(deeds(), before);
    Purse().Give({RewardOf(ResourceId::RESOURCE_ITEM_MATCH_ID, 1)}, {begins});
    EXPECT_GT(deeds(), before);
}

TEST_F(GiveTest, HePaysTheWholePriceOrNothing) {
    Purse().SetRes(ResourceId::Coin, 30);
    // The purse carries over from row to row: 31 is more than the 30 there, 0 and -5 are accepted
    // but move nothing, 20 leaves 10, and the second 20 is refused without taking those 10.
    const struct {
        int price;
        bool isPaid;
        int left;
    } cases[] = {{31, false, 30}, {0, true, 30}, {-5, true, 30}, {20, true, 10}, {20, false, 10}};
    for (const auto& [price, isPaid, left] : cases) {
        EXPECT_EQ(Purse().Pay(ResourceId::Coin, price, reason), isPaid) << price;
        EXPECT_EQ(Purse().GetRes(ResourceId::Coin), left) << price;
    }
}

}  // namespace
