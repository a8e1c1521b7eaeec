#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "storage/StorageTree.h"

namespace {

// The names in a save never change, and neither does what a new record begins with. The file was not made
// from the declarations: it says what players' devices and the server know.
TEST(StorageTree, IsWrittenAsEverybodyKnowsIt) {
    StorageTree tree;
    tree.Common.ConfigHub.Add("a");
    tree.Main.IAPData.IAPRecords.Add();
    tree.Main.HomeData.Rooms.Add(1)->Nodes.Add(1)->Items.Add();
    tree.Main.AdData.AdPlayRecords.Add("a");
    tree.Main.ShopPack.OpeningPackGroup.Add(1);
    tree.Main.ShopPack.OpenedPackgroup.Add(1);
    tree.Main.ActivityData.ActivityOpenStates.Add(1);
    tree.Main.ActivityData.Christmas2021.NodeProgress.Add(1);
    tree.Main.InventoryData.TileGroupInBag.Add(1);
    tree.Main.BattlePassData.BattlePassData.Add(1);
    tree.Tovel.PromotionDataNew.Add("a");
    tree.Tovel.Coin.Add("a");
    tree.M3Game.TrainDayData.Add(1);
    std::string text;
    StorageWriter writer(text, true);
    tree.Write(writer);

    using nlohmann::json;
    using nlohmann::ordered_json;
    std::ifstream file("tests/storage/one-of-everything.json");
    const auto expected = ordered_json::parse(file), written = ordered_json::parse(text);
    EXPECT_EQ(json::diff(json(expected), json(written)), json::array());
    EXPECT_EQ(written.dump(), expected.dump()) << "another order";
}

}  // namespace
