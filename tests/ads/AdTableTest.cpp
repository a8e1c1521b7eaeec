#include "ads/formats/AdTable.h"

#include <fmt/format.h>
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
    // A shop with one thing, and a market whose six places share an offer.
    const auto faults = [](const std::string& thing, const std::string& list, const std::string& offer,
                           const std::string& places) {
        std::string rows;
        for (int place = 0; place < 6; ++place)
            rows +=
                fmt::format(R"({}{{"id": {}, "pos": {}, "bonusList": "1"}})", place ? "," : "", place, place);
        return Tables::Faults<AdTable>(
            R"({"rvshopresource": [{"id": 1, )" + thing + R"(}], "rvshoplist": [{"id": 1, )" + list +
                R"(}], "rvmarketbonus": [{"id": 1, )" + offer + R"(}], "rvmarketposition": [)" + rows +
                R"(], "control": [{"platform": 200, "rvshop_or_rvmarket": 3, "rvmarket_free": )" + places +
                R"(, "rvmarket_master": [0, 1, 2, 3, 4, 5]}]})",
            {});
    };
    const std::string thing = R"("rewardID": "101", "amount": 3)", list = R"("list": [1], "colorlist": [0])",
                      offer = R"("rewards": "101#5,3#1")", places = "[0, 1, 2, 3, 4, 5]";
    EXPECT_THAT(faults(thing, list, offer, places), IsEmpty());
    const struct {
        std::string thing, list, offer, places;
        const char* fault;
    } cases[] = {
        {R"("rewardID": "101")", list, offer, places, "amount: it gives nothing"},
        {R"("rewardType": 3, "rewardID": "lamp")", list, offer, places, "a piece and its room"},
        {thing + R"(, "consumeType": 2)", list, offer, places, "consumeAmount: it costs nothing"},
        {thing, R"("list": [1, 1], "colorlist": [0])", offer, places, "colorlist: each thing needs a colour"},
        {thing, R"("list": [2], "colorlist": [0])", offer, places,
         "list: it names something that isn't there"},
        {thing, list, R"("rewards": "101")", places, "a resource and its amount are expected"},
        {thing, list, offer + R"(, "ad_count": 0)", places, "ad_count: it costs nothing"},
        {thing, list, offer, "[0, 1, 2, 3, 4, 4]", "rvmarket_free: the market has six places"},
    };
    for (const auto& each : cases)
        EXPECT_THAT(faults(each.thing, each.list, each.offer, each.places), Contains(HasSubstr(each.fault)))
            << each.fault;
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

}  // namespace
