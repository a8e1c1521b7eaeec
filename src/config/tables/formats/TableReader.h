#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"

// Goes through one table while it is read. What the types of its columns can't say, the table's record says
// in an operation of its own, which may change the rows too:
//
//     void IapTable::Check(TableCheck& check) {
//         check.OneOfEach(pack, &PackDataJson::id);
//         check.Rows(all, [](const ProductDataJson& row) { return row.price < 0 ? "price: below 0" : ""; });
//     }
//
// Each finding names its place, and its row is left out of the table. So one slip costs one row, not the
// game.
class TableCheck {
public:
    // Tells whether something that a table names is in the pack: a "sprite", a "text key". Only those who
    // make tables ask; in the game everything is there.
    using IsThere = std::function<bool(std::string_view kind, const std::string& name)>;
    bool ThereIs(std::string_view kind, const std::string& name) const {
        return !isThere_ || isThere_(kind, name);
    }

    // Asks of each row that is still good what is wrong with it; an empty answer means nothing.
    template <class Row, class Ask>
    void Rows(std::vector<Row>& section, const Ask& ask) {
        for (std::size_t i = 0; i < section.size(); ++i)
            if (IsGood(section, i))
                if (const std::string fault = ask(section[i]); !fault.empty()) LeaveOut(&section, i, fault);
    }
    // Lets each row read its texts of several values, which throws std::invalid_argument for faulty ones.
    template <class Row, class Try>
    void Readable(std::vector<Row>& section, const Try& read) {
        Rows(section, [&](const Row& row) -> std::string {
            try {
                read(row);
                return {};
            } catch (const std::invalid_argument& error) {
                return error.what();
            }
        });
    }
    // Of several rows with one id the first stays, or the last, which then takes the first one's place.
    enum class Stays { First, Last };
    template <class Row, class Id>
    void OneOfEach(std::vector<Row>& section, Id Row::*id, Stays stays = Stays::First) {
        std::map<Id, Row*> known;
        Rows(section, [&](Row& row) -> std::string {
            const auto [first, isNew] = known.emplace(row.*id, &row);
            if (isNew) return {};
            if (stays == Stays::Last) *first->second = row;
            return "already exists in table";
        });
    }
    // Without this section, without its first row, or without any good row, the whole table is of no use.
    template <class Row>
    void Needs(const std::optional<std::vector<Row>>& section, std::string_view name) {
        if (!section) Refuse(std::string(name) + ": this section is missing");
    }
    template <class Row>
    void NeedsFirstRow(const std::vector<Row>& section, std::string_view name) {
        if (section.empty()) Refuse(std::string(name) + ": a row is missing");
        if (!section.empty() && !IsGood(section, 0)) isUseless_ = true;
    }
    template <class Row>
    void NeedsRows(const std::vector<Row>& section, std::string_view name) {
        for (std::size_t i = 0; i < section.size(); ++i)
            if (IsGood(section, i)) return;
        Refuse(std::string(name) + ": a row is missing");
    }

private:
    friend class Tables;

    TableCheck(void* table, const ValueType& type, IsThere isThere = {})
        : table_(table), type_(type), isThere_(std::move(isThere)) {}

    template <class Row>
    bool IsGood(const std::vector<Row>& section, std::size_t row) const {
        return !leftOut_.contains({&section, row});
    }
    void Read(std::string_view text, const JsonRules& rules);
    void LeaveOut(const void* section, std::size_t row, const std::string& fault);
    void Refuse(std::string fault);
    void FindNames();
    void RemoveRows();

    void* const table_;
    const ValueType& type_;
    const IsThere isThere_;
    std::vector<std::string> faults_;
    std::set<std::pair<const void*, std::size_t>> leftOut_;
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
    // knows.
    template <class Table>
    static std::vector<std::string> Faults(std::string_view text, const TableCheck::IsThere& isThere) {
        Table table;
        TableCheck check(&table, TypeOf<Table>(), isThere);
        check.Read(text, {.unknownIsFault = true, .textIsNumber = true});
        Examine(table, check);
        check.FindNames();
        return check.faults_;
    }
    // All that is wrong with the text of the table at this path; none when no such table is registered.
    using FindFaults = std::vector<std::string> (*)(std::string_view text,
                                                    const TableCheck::IsThere& isThere);
    static FindFaults Find(const std::string& path);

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
    TableRegistration(const std::string& path, Tables::FindFaults findFaults);
};
#define REGISTER_TABLE(path, Table) \
    const TableRegistration register##Table { path, &Tables::Faults<Table> }
