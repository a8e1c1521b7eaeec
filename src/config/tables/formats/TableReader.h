#pragma once

#include <fmt/format.h>

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "util/formats/FindRow.h"

// The smallest and the largest number that makes sense in a column, or in each of its numbers, and what
// players would have of any other.
struct Limits {
    std::string_view column;
    double smallest, largest;
    std::string_view otherwise;

    static Limits Amount(std::string_view column) { return {column, 0, 1e6, "it would take something away"}; }
    static Limits Present(std::string_view column) { return {column, 1, 1e6, "it would give nothing"}; }
    // So many won levels before something comes, and seconds before it comes again.
    static Limits Wins(std::string_view column) { return {column, 0, 1000, "it would never come"}; }
    static Limits Pause(std::string_view column) {
        return {column, 0, 60 * 86400, "it would never come back"};
    }
};

// Goes through one table while it is read. What the types of its columns can't say, the table's record says
// in an operation of its own, which may change the rows too:
//
//     void IapTable::Check(TableCheck& check) {
//         check.NeedsWithin(pack, {{"discount", 0, 99, "it would bring money"}});
//         check.Rows(pack, [&](const PackDataJson& row) {
//             check.ExpectRow("shopItemId", all, row.shopItemId);
//             check.Expect(!row.name.empty(), "name: it is missing");
//         });
//         check.OneOfEach(all, pack);
//     }
//
// Each fault names its place, and its row is left out of the table. So one slip costs one row, not the game.
class TableCheck {
public:
    // Tells whether something that a table names is in the pack: a "sprite", a "text".
    using IsThere = std::function<bool(std::string_view kind, const std::string& name)>;
    // Only those who make tables ask; in the game everything is there.
    template <class Name>
    bool ThereIs(std::string_view kind, const Name& name) const {
        return !isThere_ || isThere_(kind, fmt::format("{}", name));
    }
    // Whether they ask now. They hear of everything that would spoil the game for somebody. The game itself
    // leaves out only what it can't use: one bad number must not cost a whole table.
    bool IsForMakers() const { return bool(isThere_); }

    // Lets `look` look at each row: in the game, at each that is still good. What reading a column throws is
    // a fault of its row.
    template <class Row, class Look>
    void Rows(std::vector<Row>& section, const Look& look) {
        for (std::size_t i = 0; i < section.size(); ++i) {
            row_ = {&section, i};
            if (!IsForMakers() && !IsGood(row_)) continue;
            try {
                look(section[i]);
            } catch (const std::invalid_argument& error) {
                LeaveOut(row_, error.what());
            }
        }
        row_ = {};
    }
    // Whether something is as it should be. Otherwise this is a fault, of the row that is looked at.
    template <class... Values>
    bool Expect(bool isRight, fmt::format_string<Values...> fault, Values&&... values) {
        if (!isRight) LeaveOut(row_, fmt::format(fault, std::forward<Values>(values)...));
        return isRight;
    }
    // The same, where the game gets along with it: then only makers hear of it.
    template <class... Values>
    bool ExpectOfMakers(bool isRight, fmt::format_string<Values...> fault, Values&&... values) {
        return Expect(isRight || !IsForMakers(), fault, std::forward<Values>(values)...);
    }
    // What a column names is in the pack,
    template <class Name>
    bool ExpectThere(std::string_view column, std::string_view kind, const Name& name) {
        return Expect(ThereIs(kind, name), "{}: there is no {} {}", column, kind, name);
    }
    // or is a row in a section of this table.
    template <class Row>
    const Row* ExpectRow(std::string_view column, const std::vector<Row>& section, int id) {
        const Row* row = FindRow(section, id);
        Expect(row, "{}: there is no row {} in \"{}\"", column, id, row ? "" : NameOf(&section));
        return row;
    }
    template <class Row>
    void ExpectRows(std::string_view column, const std::vector<Row>& section, const std::vector<int>& ids) {
        for (const int id : ids) ExpectRow(column, section, id);
    }
    // The numbers of a section lie within these limits. A column that is missing has its first value, mostly
    // 0.
    template <class Row>
    void NeedsWithin(std::vector<Row>& section, const std::vector<Limits>& limits) {
        Rows(section, [&](const Row& row) {
            for (const Limits& each : limits) ExpectWithin(each, &row, TypeOf<Row>());
        });
    }
    // The same, where the game gets along with any others: then only makers hear of them.
    template <class Row>
    void Within(std::vector<Row>& section, const std::vector<Limits>& limits) {
        if (IsForMakers()) NeedsWithin(section, limits);
    }
    // Of several rows with one id the first stays, or the last, which then takes the first one's place.
    enum class Stays { First, Last };
    template <class Row, class Id>
    void OneOfEach(std::vector<Row>& section, Id Row::*id, Stays stays = Stays::First) {
        std::map<Id, Row*> known;
        for (std::size_t i = 0; i < section.size(); ++i) {
            if (!IsGood({&section, i})) continue;
            const auto [first, isNew] = known.emplace(section[i].*id, &section[i]);
            if (isNew) continue;
            if (stays == Stays::Last) *first->second = section[i];
            LeaveOut({&section, i}, "already exists in table");
        }
    }
    template <class... Row>
    void OneOfEach(std::vector<Row>&... sections) {
        (OneOfEach(sections, &Row::id), ...);
    }
    // Each row leads on to another one by its number, or to none, and none in a circle.
    template <class Row>
    void LeadOn(std::vector<Row>& section, std::string_view column, int Row::*next) {
        std::map<int, int> ways;
        for (const Row& row : section) ways.emplace(row.id, row.*next);
        Rows(section, [&](const Row& row) {
            auto way = ways.find(row.id);
            for (std::size_t steps = 0; way != ways.end(); way = ways.find(way->second))
                if (!Expect(++steps <= ways.size(), "{}: leads in a circle", column)) return;
        });
    }
    // Without this section, or without any good row there, the whole table is of no use.
    template <class Row>
    void Needs(const std::optional<std::vector<Row>>& section, std::string_view name) {
        if (section) return;
        isUseless_ = true;
        faults_.push_back(std::string(name) + ": this section is missing");
    }
    template <class Row>
    void NeedsRows(const std::vector<Row>& section, std::string_view name) {
        for (std::size_t i = 0; i < section.size(); ++i)
            if (IsGood({&section, i})) return;
        isUseless_ = true;
        if (section.empty()) faults_.push_back(std::string(name) + ": a row is missing");
    }

private:
    friend class Tables;

    using Place = std::pair<const void*, std::size_t>;  // A section, and a row there.

    TableCheck(void* table, const ValueType& type, IsThere isThere = {})
        : table_(table), type_(type), isThere_(std::move(isThere)) {}

    std::string_view NameOf(const void* section) const;
    bool IsGood(const Place& row) const { return !leftOut_.contains(row); }
    void Read(std::string_view text, const JsonRules& rules);
    void LeaveOut(const Place& row, const std::string& fault);
    void ExpectWithin(const Limits& limits, const void* row, const ValueType& type);
    void FindNames();
    void RemoveRows();

    void* const table_;
    const ValueType& type_;
    const IsThere isThere_;
    Place row_;  // The one that is looked at.
    std::vector<std::string> faults_;
    std::set<Place> leftOut_;
    bool isUseless_ = false;
};

// The one reader of the game's tables: a table is a JSON object of sections, each a list of rows, and its
// record names the sections that somebody reads. Numbers and their texts stand for each other, null and a
// missing column mean the first value.
class Tables {
public:
    // Reads a table of the game. Each fault is an error line, "Configs/Home/iapdata: all, row 3 (id 12):
    // price: a number is expected". None when the table is missing, was cut or is of no use: whoever has an
    // older one keeps it.
    template <class Table>
    static std::optional<Table> Read(const std::string& path) {
        const auto text = ReadResource(path);
        return text ? Read<Table>(path, *text) : std::nullopt;
    }
    // Reads a table from a text that came from elsewhere; errors call it by this name.
    template <class Table>
    static std::optional<Table> Read(const std::string& name, std::string_view text) {
        Table table;
        TableCheck check(&table, TypeOf<Table>());
        if (!ReadText(name, text, check)) return {};
        Examine(table, check);
        if (!Report(name, check)) return {};
        return table;
    }

    // All that is wrong with a table's text, for those who make tables; they also hear of columns that nobody
    // knows. Without `isThere` it is what the game would leave out.
    template <class Table>
    static std::vector<std::string> Faults(std::string_view text, const TableCheck::IsThere& isThere) {
        Table table;
        TableCheck check(&table, TypeOf<Table>(), isThere);
        check.Read(text, {.unknownIsFault = true, .textIsNumber = true});
        Examine(table, check);
        if (isThere) check.FindNames();
        return check.faults_;
    }
    // The same for the table at this path; none when no such table is registered.
    static std::vector<std::string> FaultsAt(const std::string& path, std::string_view text,
                                             const TableCheck::IsThere& isThere);

private:
    template <class Table>
    static void Examine(Table& table, TableCheck& check) {
        if constexpr (requires { table.Check(check); }) table.Check(check);
    }
    static std::optional<std::string> ReadResource(const std::string& path);
    static bool ReadText(const std::string& name, std::string_view text, TableCheck& check);
    static bool Report(const std::string& name, TableCheck& check);
};

// In the .cpp of a table's record: lets the packer check the table at this path.
class TableRegistration {
public:
    using Faults = std::vector<std::string> (*)(std::string_view text, const TableCheck::IsThere& isThere);
    TableRegistration(const std::string& path, Faults faults);
};
#define REGISTER_TABLE(path, Table) \
    const TableRegistration register##Table { path, &Tables::Faults<Table> }
