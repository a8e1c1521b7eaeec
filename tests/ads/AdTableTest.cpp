#include "ads/formats/AdTable.h"

#include <gmock/gmock.h>

#include "ads/formats/AdFaults.h"
#include "config/tables/formats/TableReader.h"
#include "home/formats/HomeTable.h"
#include "tilegame/progression/formats/LevelTable.h"

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

TEST(AdTableTest, RefusesShopsForVideosThatCantBeFilled) {
    const auto faults = [](const std::string& thing, const std::string& list, const std::string& offer) {
        return Tables::Faults<AdTable>(R"({"rvshopresource": [{"id": 1, )" + thing +
                                           R"(}], "rvshoplist": [{"id": 1, )" + list +
                                           R"(}], "rvmarketbonus": [{"id": 1, )" + offer + "}]}",
                                       {});
    };
    const std::string thing = R"("rewardID": "101", "amount": 3)", list = R"("list": [1], "colorlist": [0])",
                      offer = R"("rewards": "101#5,3#1")";
    EXPECT_THAT(faults(thing, list, offer), IsEmpty());
    const struct {
        std::string thing, list, offer;
        const char* fault;
    } cases[] = {
        {R"("rewardID": "101")", list, offer, "amount: it gives nothing"},
        {R"("rewardType": 3, "rewardID": "lamp")", list, offer, "a piece and its room"},
        {thing + R"(, "consumeType": 2)", list, offer, "consumeAmount: it costs nothing"},
        {thing, R"("list": [1, 1], "colorlist": [0])", offer, "colorlist: each thing needs a colour"},
        {thing, R"("list": [2], "colorlist": [0])", offer, "list: it names something that isn't there"},
        {thing, list, R"("rewards": "101")", "a resource and its amount are expected"},
        {thing, list, offer + R"(, "ad_count": 0)", "ad_count: it costs nothing"},
    };
    for (const auto& each : cases)
        EXPECT_THAT(faults(each.thing, each.list, each.offer), Contains(HasSubstr(each.fault))) << each.fault;
}

TEST(AdTableTest, WantsTheTilesThatAShopGives) {
    AdTable table;
    for (const char* set : {"7", "8"})
        table.rvshopresource.push_back({.id = 10, .rewardType = 2, .rewardID = set, .amount = 2});
    HomeTable home;
    home.tile.push_back({.id = 7});
    EXPECT_THAT(TileFaults(table, home), testing::ElementsAre("rvshopresource 10: there are no tiles 8"));
}

TEST(AdTableTest, WantsEachKindOfPlayerInEachGroup) {
    AdTable table{.control = {{.platform = 700}}};
    for (const int kind : {101, 201, 301, 302, 303, 304})
        table.common.push_back({.userGroup = kind, .platform = 700, .spinJackpotRange = "3"});
    EXPECT_THAT(AdFaults(table, {}), testing::ElementsAre("common: group 700 has no row for players 401"));
}

TEST(AdTableTest, WantsEachPlaceOfTheMarket) {
    AdTable table{.control = {{.rvshop_or_rvmarket = 2, .rvmarket_master = {0, 1, 2, 3, 4, 5}}}};
    for (int place = 0; place < 6; ++place) table.rvmarketposition.push_back({.id = place, .pos = place});
    const std::string fault = "control: the market of group 0 lacks a place";
    EXPECT_THAT(AdFaults(table, {}), Contains(fault));
    table.control[0].rvmarket_free = {5, 4, 3, 2, 1, 0};
    EXPECT_THAT(AdFaults(table, {}), testing::Not(Contains(fault)));
}

}  // namespace
