/*
 * Feeds small tables, written as JSON, to the table reader and compares the rows left over and the
 * messages word for word. Offer and Shop play the part of a real table: their FIELDS tell the
 * reader what to fill, and Shop's Check adds rules between rows and sections. Tables::Read drops
 * bad rows and goes on, or gives nothing if the table is of no use; Tables::Faults lists what is
 * wrong for whoever writes the table.
 */
#include "config/tables/formats/TableReader.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "config/localization/formats/TextKey.h"
#include "support/World.h"
#include "util/formats/ColumnText.h"

namespace {

struct Offer {
    int id = 0;
    // The default holds when the column is missing or null, and it passes the check for prices
    // below 0.
    float price = 1;
    std::string product;
    std::vector<int> items;
    TextKey name;
    // The name in the table is short: "pear" is looked up as the sprite Shop/pear. A row without
    // an icon is no fault, unlike one without a name.
    OrNone<PackName<"sprite", "Shop/">> icon;
    std::string days;  // "1,3"
    FIELDS(Offer, id, price, product, items, name, icon, days)
};

struct Shop {
    std::vector<Offer> all, pack;
    // Optional, so that a missing section differs from an empty one: "main": [] is enough for
    // Check.
    std::optional<std::vector<Offer>> main;
    FIELDS(Shop, all, pack, main)

    void Check(TableCheck& check) {
        check.NeedsRows(all, "all");
        check.Needs(main, "main");
        // These limits show only in Tables::Faults. In Tables::Read a price of -1 is told once, by
        // the Expect below.
        check.Within(all, {Limits::Amount("price")});
        check.Rows(all, [&](const Offer& row) {
            check.Expect(row.price >= 0, "price: below 0");
            // The numbers themselves aren't used. Reading them makes a text such as "1,x" a fault
            // of its row.
            ReadColumn("days", row.days, ReadNumbers, ',');
        });
        // The first row with an id stays: of the two rows with id 11, "a" is kept and "h" goes.
        check.OneOfEach(all, &Offer::id);
        // Here the later row wins and takes the earlier one's place: first, second, third with ids
        // 1, 2, 1 become third, second. The repeated id is still told.
        check.OneOfEach(pack, &Offer::id, TableCheck::Stays::Last);
    }
};

class TableReaderTest : public WorldTest {
protected:
    // The products of both sections, or "none" for a table that can't be used.
    static std::string Read(const std::string& text) {
        files["Configs/Home/shop"] = text;
        const auto shop = Tables::Read<Shop>("Configs/Home/shop");
        if (!shop) return "none";
        std::string products;
        for (const Offer& row : shop->all) products += row.product + " ";
        products += "|";
        for (const Offer& row : shop->pack) products += " " + row.product;
        return products;
    }
};

TEST_F(TableReaderTest, ASlipCostsItsRowAndIsNamed) {
    // Numbers in quotes and texts without them are converted, so row 2 has id 12 and product "7".
    // Row 8 is kept although row 3 has its id 13 too, since row 3 was dropped before ids were
    // compared. The id of row 5 is beyond an int's 2147483647.
    EXPECT_EQ(Read(R"({"main": [], "unknown": 5, "all": [
        {"id": 11, "product": "a", "price": "2.5", "colour": "ignored"},
        {"id": "12", "product": 7, "price": null},
        {"id": 13, "price": "cheap", "product": "b"},
        {"id": 14.5, "product": "c"},
        {"id": 3000000000, "product": "d"},
        {"id": 16, "items": [1, "x"], "product": "e"},
        {"id": 17, "price": -1, "product": "f"},
        {"id": 13, "product": "g"},
        {"id": 11, "product": "h"},
        {"id": 18, "days": "1,x", "product": "i"},
        5
    ], "pack": [{"id": 1, "product": "first"}, {"id": 2, "product": "second"}, {"id": 1, "product": "third"}]})"),
              "a 7 g | third second");
    // The messages follow the stages, not the rows: first what couldn't be read, then the checks
    // of single rows, then repeated ids. Row numbers remain those of the text, whatever was
    // dropped before. The id is named only where it could be read.
    EXPECT_EQ(Errors(),
              "Configs/Home/shop: all, row 3 (id 13): price: a number is expected\n"
              "Configs/Home/shop: all, row 4: id: a whole number is expected\n"
              "Configs/Home/shop: all, row 5: id: 3000000000 is out of range\n"
              "Configs/Home/shop: all, row 6 (id 16): items, row 2: a whole number is expected\n"
              "Configs/Home/shop: all, row 11: named values in braces are expected\n"
              "Configs/Home/shop: all, row 7 (id 17): price: below 0\n"
              "Configs/Home/shop: all, row 10 (id 18): days: \"x\" is no whole number\n"
              "Configs/Home/shop: all, row 9 (id 11): already exists in table\n"
              "Configs/Home/shop: pack, row 3 (id 1): already exists in table");
}

TEST_F(TableReaderTest, SomeTablesAreOfNoUse) {
    // The broken text has 24 characters, so column 25 is just past its end. In the last case the
    // only row is dropped, which costs the whole table without a second message.
    const struct {
        const char* text;
        const char* error;
    } cases[] = {
        {"", "Load shop error!"},
        {R"({"all": [{"id": 1}], "ma)",
         "Configs/Home/shop: line 1, column 25: no valid JSON: invalid string: missing closing quote"},
        {R"({"all": [{"id": 1}]})", "Configs/Home/shop: main: this section is missing"},
        {R"({"all": [], "main": []})", "Configs/Home/shop: all: a row is missing"},
        {R"({"all": [{"id": []}], "main": []})",
         "Configs/Home/shop: all, row 1: id: a whole number is expected"},
    };
    for (const auto& [text, error] : cases) {
        EXPECT_EQ(Read(text), "none") << text;
        EXPECT_EQ(Errors(), error);
    }
}

// Of every fault in a row, of numbers that would spoil the game, and of names that lead nowhere.
TEST_F(TableReaderTest, WhoMakesATableHearsMore) {
    // The function at the end says which names exist: here one text and one sprite. Row 2 is told
    // with all its faults, and main comes last although it stands first in the text.
    const auto faults = Tables::Faults<Shop>(
        R"({"main": [{"id": 5, "name": "UI_lost", "icon": "apple"}],
            "all": [{"id": 1, "name": "UI_known", "pryce": 2}, {"id": 2, "price": -1, "icon": "pear", "days": "x"}]})",
        [](std::string_view, const std::string& name) { return name == "UI_known" || name == "Shop/apple"; });
    EXPECT_EQ(fmt::format("{}", fmt::join(faults, "\n")),
              "all, row 1 (id 1): pryce: is not known here\n"
              "all, row 2 (id 2): price: -1 isn't between 0 and 1000000: it would take something away\n"
              "all, row 2 (id 2): price: below 0\n"
              "all, row 2 (id 2): days: \"x\" is no whole number\n"
              "all, row 2 (id 2): name: it is missing\n"
              "all, row 2 (id 2): icon: there is no sprite Shop/pear\n"
              "main, row 1 (id 5): name: there is no text UI_lost");
}

}  // namespace
