/*
 * Checks how the shop's table is read: what can be looked up in it, and which rows are refused and
 * with what words. Each test puts a JSON text in place of the file, has the one global config
 * manager load it, and then compares both the log of errors and the answers to lookups. Errors()
 * hands over what was logged since it was last asked, so every call to it also clears the way for
 * the next check.
 */
#include <gmock/gmock.h>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/IapDataConfigManager.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "support/Global.h"
#include "support/Saves.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PurchaseTableTest : public SaveTest {
protected:
    PurchaseTableTest() { Start(); }

    // Loads into the same manager each time, so references to it stay good across calls, while its
    // rows may be replaced.
    static void Read(const std::string& text) {
        files["Configs/Home/iapdata"] = text;
        IapDataConfigManager::Instance().InitConfigs();
    }
    static std::vector<int> Ids(const std::vector<const PackGroup*>& groups) {
        std::vector<int> ids;
        for (const PackGroup* group : groups) ids.push_back(group->id());
        return ids;
    }

private:
    // The loading and the lookups are done with these two systems in place; as members they exist
    // before Start is called.
    Global<AdSubSystem> ads_;
    Global<PackGroupSubSystem> offers_;
};

TEST_F(PurchaseTableTest, KnowsWhatIsSold) {
    Read(R"({
        "all": [{"id": 1, "product_id": "coins", "bundleItemList": [201, 101], "bundleItemCountList": [500, 5]},
                {"id": 2, "product_id": "torn", "bundleItemList": [201], "bundleItemCountList": []},
                {"id": 3, "product_id": "plain"}],
        "pack": [{"id": 1, "shopItemId": 1}],
        "packgroup": [{"id": 7, "content": [1], "openType": [1, 5], "triggerLevel": [9], "uiButtonGroup": 2,
                       "existenceTime": 2592000},
                      {"id": 8, "content": [1], "openType": [1], "triggerLevel": [9], "prePack": 7,
                       "uiButtonGroup": 2},
                      {"id": 9, "content": [1], "openType": [2], "popupType": 3}],
        "furnitureshop": [{"room_res_id": 4, "node_id": 11, "purchase_item": 1, "extra_bonus": "201,500#101,5"},
                          {"room_res_id": 4, "node_id": 12, "extra_bonus": "201"}]})");
    // Rows are counted from 1, and the id is added where the row has one. "torn" names one item
    // but no count; the bonus "201" lacks the amount after its comma.
    EXPECT_EQ(Errors(),
              "Configs/Home/iapdata: all, row 2 (id 2): bundleItemList and bundleItemCountList have "
              "different lengths\n"
              "Configs/Home/iapdata: furnitureshop, row 2: extra_bonus: \"201\": two values are expected");

    auto& shop = IapDataConfigManager::Instance();
    EXPECT_EQ(shop.GetPurchaseItem("coins")->rewards.at(1).id, 101);
    EXPECT_TRUE(shop.GetPurchaseItem(1)->ContainsReward(201));
    EXPECT_THAT(shop.GetPurchaseItem(3)->rewards, IsEmpty());
    // The row with the torn bonus is left out and its neighbour stays. This stops the test on
    // failure, because the next line reads the first element.
    ASSERT_EQ(shop.GetRoomFurnitureShopItems(4).size(), 1u);
    EXPECT_EQ(shop.GetRoomFurnitureShopItems(4)[0].bonus.size(), 2u);

    EXPECT_THAT(shop.GetPackGroupOfUIButtonGroup(2), ElementsAre(7, 8));
    EXPECT_THAT(Ids(shop.GetPackGroupByPopupType(PackGroupPopupType::LackOfDiamond)), ElementsAre(9));
    // 2592000 seconds are 30 days. In milliseconds that is more than the 2'147'483'647 a signed
    // 32-bit number can hold, so the product must be worked out in a wider type.
    EXPECT_EQ(shop.GetPackGroup(7)->existTimeInMs(), 2'592'000'000);
    EXPECT_THAT(Ids(shop.GetPackGroupByCond(PackGroupOpenCond::LevelPassCount)), IsEmpty());
    // Until the ad table's control row lists them, no groups are offered, as the check before
    // shows. Now both 7 and 8 are listed, but 8 has 7 as its prePack.
    AdDataConfigManager::Instance().table.control = {{.platform = 200, .packGroupOpen = std::vector{7, 8}}};
    EXPECT_THAT(Ids(shop.GetPackGroupByCond(PackGroupOpenCond::LevelPassCount)), ElementsAre(7))
        << "8 needs 7 first";
    // The manager outlives this test, and a later one in the same process would find these groups
    // open.
    AdDataConfigManager::Instance().table = {};

    // What is normal is no error.
    EXPECT_THAT(shop.GetRoomFurnitureShopItems(5), IsEmpty());
    EXPECT_THAT(shop.GetPrivilegeData(PrivilegeType::SkipAdWhenRV), IsEmpty());
    EXPECT_EQ(Errors(), "");

    // An empty text can't be loaded. It is reported, and the rows read before can still be found.
    Read("");
    EXPECT_EQ(Errors(), "Load iapdata error!");
    EXPECT_TRUE(shop.GetPurchaseItem(1)) << "the old table stays";
}

// Each of these would divide by zero, point past the end of a list or sell nothing.
TEST_F(PurchaseTableTest, RefusesOffersThatNobodyCouldKeep) {
    const std::pair<const char*, const char*> rows[] = {
        {R"("content": [])", "content: it sells nothing"},
        {R"("content": [1, 5])", "content: there is no row 5 in \"pack\""},
        {R"("openType": [])", "openType: nothing opens it"},
        {R"("openType": [9])", "openType: there is no 9"},
        {R"("triggerLevel": [])", "triggerLevel: a value is missing"},
        {R"("openType": [3], "triggerLevel": [0])", "triggerLevel: a number of levels is expected"},
        {R"("openType": [7])", "triggerLevel: a value is missing"},
        {R"("openType": [7], "triggerLevel": [5, 24])", "triggerLevel: there is no such hour"},
        {R"("unlockTime": 24)", "unlockTime: 24 isn't between 0 and 23: a day has no such hour"},
    };
    for (const auto& [columns, fault] : rows) {
        // A complete group that would pass. The columns under test are added behind it, so a key
        // such as "content" can appear twice, and the test relies on the later value taking the
        // place of the earlier. With "openType": [7], for example, the triggerLevel [9] from here
        // remains, and one value is too few.
        const std::string row =
            std::string(R"({"id": 7, "content": [1], "openType": [1], "triggerLevel": [9], )");
        Read(R"({"all": [{"id": 1, "product_id": "coins"}], "pack": [{"id": 1, "shopItemId": 1}],
                 "packgroup": [)" +
             row + columns + "}]}");
        // The whole log is compared, so a row must bring exactly one fault, and the group must
        // then be missing from the table.
        EXPECT_EQ(Errors(), std::string("Configs/Home/iapdata: packgroup, row 1 (id 7): ") + fault);
        EXPECT_THAT(IapDataConfigManager::Instance().GetAllPackGroup(), IsEmpty());
    }
    // A pack is checked even if no group contains it. The highest discount that passes is 99.
    Read(
        R"({"all": [{"id": 1, "product_id": "coins"}], "pack": [{"id": 1, "shopItemId": 1, "discount": 100}]})");
    EXPECT_EQ(Errors(),
              "Configs/Home/iapdata: pack, row 1 (id 1): discount: 100 isn't between 0 and 99: it would "
              "bring money");
}

TEST_F(PurchaseTableTest, KnowsWhatItsOtherListsName) {
    Read(R"({"all": [{"id": 1, "product_id": "coins", "bundleItemList": [101], "bundleItemCountList": [5]},
                     {"id": 2, "product_id": "club"}],
             "shopmain": [{"bundleId": 7, "shopItemId": 1}],
             "privilege": [{"privilege": 1, "product_id": "club"}, {"privilege": 2, "product_id": "coins"}]})");
    const auto& shop = IapDataConfigManager::Instance();
    // A shop item is found by its bundleId, 7, and not by the shopItemId, 1, that it points to.
    // That is why asking for 1 further down finds nothing.
    EXPECT_EQ(shop.GetShopItem(7)->shopItemId, 1);
    // Only the row with privilege 1 belongs to this type; "coins" has 2 and stays out.
    EXPECT_THAT(shop.GetPrivilegeData(PrivilegeType::SkipAdWhenRV), ElementsAre("club"));
    EXPECT_EQ(Errors(), "");
    // Unlike an empty list of privileges or furniture, a shop item that isn't there is logged as
    // an error.
    EXPECT_FALSE(shop.GetShopItem(1));
    EXPECT_EQ(Errors(), "Can' find shop item 1 in table");
}

}  // namespace
