/*
 * Reads and writes JSON through types that list their members with FIELDS, and checks the values,
 * the round trip and the wording of faults. Row and Table serve most tests and cover the kinds of
 * members: numbers, texts, names of an enum, lists, named lists, maps and optional ones. JsonRules
 * decides how strict a reading is, and whether a fault is thrown or gathered in a list.
 */
#include "engine/data/Json.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/objects/SceneObject.h"

enum class JsonTestSize { Small, Large };
NAMES(JsonTestSize, Small, Large)

namespace {

using Size = JsonTestSize;

// Defaults such as level 1, price 0.5 and counts {7} differ from zero and empty, so a test can
// tell a member that was left alone from one that was overwritten.
struct Row {
    int id = 0;
    std::int8_t level = 1;
    float price = 0.5f;
    std::string name = "none";
    Size size = Size::Small;
    Vec2 at{1, 2};
    std::vector<int> counts = {7};
    std::optional<std::vector<int>> rewards;
    FIELDS(Row, id, level, price, name, size, at, counts, rewards)
};

struct Table {
    std::vector<Row> all;
    NamedList<Row> byName;
    std::map<std::string, std::int64_t> sums;
    Row one;
    FIELDS(Table, all, byName, sums, one)
};

TEST(Json, ReadsWhatIsNamedAndKeepsTheRest) {
    const Table table = Json::Read<Table>(R"({
        "unknown": {"deep": [[1, {"all": 5}], null]},
        "all": [{"id": 5, "name": null}, {"size": "Large", "at": [3, -4.5], "counts": [], "rewards": []}],
        "byName": {"b": {"id": 1}, "a": {"id": 2}, "b": {"id": 3}},
        "one": {"id": 1, "id": 2, "counts": [1, 2], "counts": [3]}
    })");
    ASSERT_EQ(table.all.size(), 2u);
    EXPECT_EQ(table.all[0].id, 5);
    // A null leaves the default standing, just as a missing name does.
    EXPECT_EQ(table.all[0].name, "none");
    EXPECT_EQ(table.all[0].counts, std::vector{7});
    EXPECT_FALSE(table.all[0].rewards) << "a missing list is no empty one";
    EXPECT_EQ(table.all[1].size, Size::Large);
    EXPECT_EQ(table.all[1].at, (Vec2{3, -4.5f}));
    EXPECT_TRUE(table.all[1].counts.empty());
    ASSERT_TRUE(table.all[1].rewards);
    EXPECT_TRUE(table.all[1].rewards->empty());
    // The order of the file stays, and of doubled names the last one counts.
    ASSERT_EQ(table.byName.size(), 2u);
    // The second "b" replaces the value of the first but keeps its place, so b, a, b becomes b
    // with id 3, then a with id 2.
    EXPECT_EQ(table.byName[0].first, "b");
    EXPECT_EQ(table.byName[0].second.id, 3);
    EXPECT_EQ(table.byName[1].second.id, 2);
    EXPECT_EQ(table.one.id, 2);
    // A doubled list is replaced and not added to: neither the 1 and 2 nor the default 7 remain.
    EXPECT_EQ(table.one.counts, std::vector{3});
}

TEST(Json, ReadsWhatItHasWritten) {
    Table table;
    // The odd sum, 2^53 + 1, is the first whole number a double can't hold. A reader that went
    // through double would lose it, and the highest one as well.
    table.sums = {{"lowest", std::numeric_limits<std::int64_t>::min()},
                  {"highest", std::numeric_limits<std::int64_t>::max()},
                  {"odd", (std::int64_t(1) << 53) + 1}};
    // The name holds what needs care in writing: a quote, a backslash, a line break, a control
    // character, and letters of two and four bytes in UTF-8.
    table.one = {-3,          -128,        0.1f,   "\"\\\n\x01 \xC3\xA4 \xF0\x9F\x8D\x93",
                 Size::Large, {0.25f, -1}, {1, 2}, {{4}}};
    table.byName = {{"z \"", {}}, {"a", table.one}};
    const std::string text = Json::Write(table);
    // The price is written as the shortest text that gives the same float. Widened to double it
    // would read 0.10000000149.
    EXPECT_NE(text.find("\"price\":0.1,"), text.npos) << text;

    const Table again = Json::Read<Table>(text);
    EXPECT_EQ(again.sums, table.sums);
    EXPECT_EQ(again.one.level, -128);
    EXPECT_EQ(again.one.name, table.one.name);
    EXPECT_EQ(again.one.rewards, table.one.rewards);
    // Comparing the texts also covers the members not compared one by one, and the order of
    // byName.
    EXPECT_EQ(Json::Write(again), text);
    EXPECT_EQ(Json::Read<std::vector<std::uint64_t>>("[18446744073709551615]")[0], ~std::uint64_t(0));
    const std::vector<std::optional<int>> gaps = {{}, 5, {}};
    EXPECT_EQ(Json::Write(gaps), "[null,5,null]");
    EXPECT_EQ(Json::Read<std::vector<std::optional<int>>>("[null,5,null]"), gaps);
    EXPECT_EQ(Json::Write(std::vector<Ref<SceneObject>>(2)), "[null,null]") << "no text can say which one";
}

TEST(Json, NamesWhatIsWrongWithItsPlace) {
    // Rows count from 1, and a row that has an id is named with it. The numbers out of range lie
    // just past the edge where that can be told: 128 and -129 for eight bits, 2^63 for sixty-four.
    const struct {
        const char* text;
        const char* fault;
    } cases[] = {
        {R"({"all": [{}, {}, {"id": 12, "price": "much"}]})",
         "all, row 3 (id 12): price: a number is expected"},
        {R"({"all": [{"counts": [1, 2.5]}]})", "all, row 1: counts, row 2: a whole number is expected"},
        {R"({"all": [{"at": [1, 2, 3]}]})", "all, row 1: at: [x, y] is expected"},
        {R"({"all": [{"at": [1, true]}]})", "all, row 1: at: a number is expected"},
        {R"({"all": {"id": 1}})", "all: a list is expected"},
        {R"({"all": [5]})", "all, row 1: named values in braces are expected"},
        {R"({"byName": {"sofa": {"size": "Huge"}}})", "byName.sofa.size: \"Huge\" is not known"},
        {R"({"one": {"level": 128}})", "one.level: 128 is out of range"},
        {R"({"one": {"level": -129}})", "one.level: -129 is out of range"},
        {R"({"one": {"price": 1e39}})", "one.price: 1e39 is out of range"},
        {R"({"one": {"name": 5}})", "one.name: a text is expected"},
        {R"({"sums": {"a": 9223372036854775808}})", "sums.a: 9223372036854775808 is out of range"},
        {R"({"one": {"nmae": "x"}})", "one.nmae: is not known here"},
        {"[]", "named values in braces are expected"},
        {"{\"all\": [\n  {\"id\": 1},\n", "line 3, column 1: no valid JSON: unexpected end of input"},
        {"{\"all\": nothing}", "line 1, column 10: no valid JSON: invalid literal"},
        {"{} {}", "line 1, column 4: no valid JSON: unexpected '{'"},
        {"{} // why", "line 1, column 4: no valid JSON: invalid literal"},
        {"", "line 1, column 1: no valid JSON: unexpected end of input"},
    };
    JsonRules rules;
    // Without this rule unknown names are skipped, as the first test expects. Here a misspelt one
    // such as "nmae" has to be told.
    rules.unknownIsFault = true;
    for (const auto& [text, fault] : cases) {
        try {
            Json::Read<Table>(text, rules);
            ADD_FAILURE() << "accepted: " << text;
        } catch (const JsonError& error) {
            EXPECT_STREQ(error.what(), fault) << text;
        }
    }
}

TEST(Json, GathersAllFaultsAndReadsTheRest) {
    std::vector<JsonFault> faults;
    JsonRules rules;
    // With a list to put them in, wrong values no longer throw. The member concerned keeps its
    // default and the reading goes on.
    rules.faults = &faults;
    rules.textIsNumber = true;
    rules.mayComment = true;
    const auto rows = Json::Read<std::vector<Row>>(R"([ // tables hold numbers as texts
        {"id": "12", "name": 3.50, "level": "x", "at": 5},
        {"id": 13, "counts": {"a": 1}, "price": "2.25"}])",
                                                   rules);
    ASSERT_EQ(faults.size(), 3u);
    EXPECT_EQ(faults[0].Text(), "row 1 (id 12): level: a whole number is expected");
    EXPECT_EQ(faults[1].Text(), "row 1 (id 12): at: [x, y] is expected");
    EXPECT_EQ(faults[2].Text(), "row 2 (id 13): counts: a list is expected");
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].id, 12);
    // A number read into a text keeps its spelling, with the last zero.
    EXPECT_EQ(rows[0].name, "3.50");
    EXPECT_EQ(rows[1].price, 2.25f);
    // Broken syntax throws even though there is a list for faults.
    EXPECT_THROW(Json::Read<std::vector<Row>>("[{}", rules), JsonError) << "a cut file is no table";
}

// Sees to it that a hostile file can't exhaust the stack, neither in what is read nor in what is skipped.
TEST(Json, RefusesWhatIsNestedTooDeeply) {
    struct Tree {
        std::vector<Tree> below;
        FIELDS(Tree, below)
    };
    // The first text goes down through a member that is known, where reading calls itself for each
    // level. The second piles up lists where a Row should begin.
    std::string text;
    for (int i = 0; i < 100000; ++i) text += "{\"below\":[";
    EXPECT_THROW(Json::Read<Tree>(text), JsonError);
    EXPECT_THROW(Json::Read<Row>(std::string(1000000, '[')), JsonError);
}

}  // namespace
