#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "storage/StorageTree.h"

namespace {

using nlohmann::json;
using nlohmann::ordered_json;

// The files beside this one were not made from the declarations: they say what players' devices and the
// server know, and that never changes.
std::string FileText(const std::string& name) {
    std::ifstream file("tests/storage/records/" + name);
    return {std::istreambuf_iterator(file), {}};
}

std::string TextOf(const StorageTree& tree) {
    std::string text;
    StorageWriter writer(text, true);
    tree.Write(writer);
    return text;
}

// The names in a save, their order, and what a new record begins with.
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

    const auto expected = ordered_json::parse(FileText("one-of-everything.json"));
    const auto written = ordered_json::parse(TextOf(tree));
    EXPECT_EQ(json::diff(json(expected), json(written)), json::array());
    EXPECT_EQ(written.dump(), expected.dump()) << "another order";
}

// A field, a list or a map with too small a type would forget times and ids at the next start.
TEST(StorageTree, HasRoomForTheLargestValues) {
    StorageTree tree;
    const std::string text = FileText("largest-values.json");
    ASSERT_TRUE(ReadStorage(text, tree));
    const json expected = json::parse(text).flatten();
    const json written = json::parse(TextOf(tree)).flatten();
    for (const auto& [path, value] : expected.items()) EXPECT_EQ(written.value(path, json()), value) << path;
}

}  // namespace
