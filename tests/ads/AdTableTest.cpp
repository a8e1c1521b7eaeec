/*
 * Checks which faults the advertisement tables report to those who fill them in. Each test writes
 * a small table as JSON, reads it through the common table reader and looks for a certain message
 * among the faults. A sound table, or a row that is in order, stands beside the faulty one to show
 * that the rule keeps quiet when it should.
 */
#include "ads/formats/AdTable.h"

#include <gmock/gmock.h>

#include "config/tables/formats/TableReader.h"

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

TEST(AdTableTest, RefusesShopsForVideosThatCantBeFilled) {
    // Puts the given fields into one row of each of the three tables, all with the id 1, so that a
    // case can spoil one of them and leave the others sound.
    const auto faults = [](const std::string& thing, const std::string& list, const std::string& offer) {
        return Tables::Faults<AdTable>(R"({"rvshopresource": [{"id": 1, )" + thing +
                                           R"(}], "rvshoplist": [{"id": 1, )" + list +
                                           R"(}], "rvmarketbonus": [{"id": 1, )" + offer + "}]}",
                                       {});
    };
    // These fit together: the list names the thing with the id 1 and has one colour for it, and
    // the offer consists of pairs such as 101#5.
    const std::string thing = R"("rewardID": "101", "amount": 3)", list = R"("list": [1], "colorlist": [0])",
                      offer = R"("rewards": "101#5,3#1")";
    // Without this, a fault found below might have been there from the beginning.
    EXPECT_THAT(faults(thing, list, offer), IsEmpty());
    // In the fourth case, for example, the list names two things but has one colour. In the fifth
    // it asks for thing 2, while the table has none but 1.
    const struct {
        std::string thing, list, offer;
        const char* fault;
    } cases[] = {
        {R"("rewardID": "101")", list, offer, "amount: it gives nothing"},
        {R"("rewardType": 3, "rewardID": "lamp")", list, offer, "a piece and its room"},
        {thing + R"(, "consumeType": 2)", list, offer, "consumeAmount: it costs nothing"},
        {thing, R"("list": [1, 1], "colorlist": [0])", offer, "colorlist: each thing needs a colour"},
        {thing, R"("list": [2], "colorlist": [0])", offer, "list: there is no row 2 in \"rvshopresource\""},
        {thing, list, R"("rewards": "101")", "rewards: \"101\": two values are expected"},
        {thing, list, offer + R"(, "ad_count": 0)", "ad_count: 0 isn't between"},
    };
    // Other faults may stand beside the expected one, as a single mistake can break more than one
    // rule.
    for (const auto& each : cases)
        EXPECT_THAT(faults(each.thing, each.list, each.offer), Contains(HasSubstr(each.fault))) << each.fault;
}

// What makers hear of a table while all that it names is there, but this set of tiles.
std::vector<std::string> FaultsFor(const char* table, const std::string& missing = "") {
    // Everything else that a table names is said to exist, so a message about a missing name can
    // only concern this set of tiles.
    return Tables::Faults<AdTable>(table, [&](std::string_view kind, const std::string& name) {
        return kind != "set of tiles" || name != missing;
    });
}

TEST(AdTableTest, WantsTheTilesThatAShopGives) {
    constexpr const char* table =
        R"({"rvshopresource": [{"id": 9, "rewardType": 2, "rewardID": "100107", "amount": 2},
                                                         {"id": 10, "rewardType": 2, "rewardID": "100108", "amount": 2}]})";
    // Rows are counted from one and the id follows in brackets, so the second row reads as row 2
    // with the id 10.
    const std::string fault = "rvshopresource, row 2 (id 10): rewardID: there is no set of tiles 100108";
    EXPECT_THAT(FaultsFor(table, "100108"), Contains(fault));
    EXPECT_THAT(FaultsFor(table), Not(Contains(fault)));
}

// Group 5 has a row for players 101 and none for 401, so one of these two messages has to come and
// the other must not.
TEST(AdTableTest, WantsEachKindOfPlayerInEachGroup) {
    const auto faults =
        FaultsFor(R"({"control": [{"platform": 5}], "common": [{"platform": 5, "userGroup": 101}]})");
    EXPECT_THAT(faults, Contains("common: platform, userGroup: group 5 has no row for players 401"));
    EXPECT_THAT(faults, Not(Contains("common: platform, userGroup: group 5 has no row for players 101")));
}

TEST(AdTableTest, WantsEachPlaceOfTheMarket) {
    // The text put together here lives until the call has returned, which is long enough for its
    // pointer.
    const auto faults = [](const std::string& places) {
        return FaultsFor(
            (R"({"rvmarketposition": [{"id": 1, "pos": 0}, {"id": 2, "pos": 1}, {"id": 3, "pos": 2},
                              {"id": 4, "pos": 3}, {"id": 5, "pos": 4}, {"id": 6, "pos": 5}],
                              "control": [{"rvshop_or_rvmarket": 2, "rvmarket_master": [1, 2, 3, 4, 5, 6],
                                           "rvmarket_free": )" +
             places + "}]}")
                .c_str());
    };
    const auto lacksAPlace = Contains(HasSubstr("the market lacks a place"));
    EXPECT_THAT(faults("[1, 2, 3, 4, 5]"), lacksAPlace);
    // All six places are named in reverse, so their order doesn't matter. The list above leaves
    // out the sixth.
    EXPECT_THAT(faults("[6, 5, 4, 3, 2, 1]"), Not(lacksAPlace));
}

}  // namespace
