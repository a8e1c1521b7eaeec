#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "framework/Manager.h"

// Reads tables by the name of their rows' type: a "GlobalDataTable" lies in the file "globaldata". Nothing is
// kept, every question reads the table anew. The game's own tables have readers of their own.
class TableManager : public Manager<TableManager> {
public:
    // The folder of the tables.
    void InitLocation(const std::string& path) { _tableLocation_ = path; }

    // The rows of a table; none when there is no such table. Throws a JsonError for a faulty one.
    template <class Row>
    std::vector<Row> GetTable(std::string_view rowType) const {
        return GetTable<Row>(rowType, _tableLocation_);
    }
    template <class Row>
    std::vector<Row> GetTable(std::string_view rowType, std::string_view tableLocation) const {
        const auto text = GetTextAsset(rowType, tableLocation);
        return text ? DeSerialize<Row>(*text) : std::vector<Row>();
    }
    template <class Row>
    std::optional<Row> GetTableByID(std::string_view rowType, int index) const {
        for (Row& row : GetTable<Row>(rowType))
            if (row.GetID() == index) return std::move(row);
        return {};
    }

    // Reads a list of rows, or an object that holds it as "v".
    template <class Row>
    static std::vector<Row> DeSerialize(std::string_view json) {
        if (json.starts_with('{')) return Json::Read<WrapperList<Row>>(json).v;
        return Json::Read<std::vector<Row>>(json);
    }

private:
    template <class Row>
    struct WrapperList {
        std::vector<Row> v;
        FIELDS(WrapperList, v)
    };
    static std::optional<std::string> GetTextAsset(std::string_view rowType, std::string_view tableLocation);

    std::string _tableLocation_;
};
