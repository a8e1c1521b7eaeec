#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"
#include "framework/Manager.h"

// Reads tables by the name of their rows' type: a "GlobalDataTable" lies in the file "globaldata". Nothing is
// kept, every question reads the table anew. The game's own tables have readers of their own. While somebody
// works on the game, a file in the folder "TestConfig" of the player's takes the place of a table.
class TableManager : public Manager<TableManager> {
public:
    // The folder of the tables.
    void InitLocation(const std::string& path);

    // ---- Spare: the game does without these ----

    bool CheckDebugConfigDirExists() const { return is_directory(_testConfigPath_); }

    // The rows of a table; none when there is no such table. Throws a JsonError for a faulty one.
    template <class Row>
    std::vector<Row> GetTable(std::string_view rowType) const {
        return Rows<Row>(GetTextAsset(rowType));
    }
    // From another folder: of the game, or of the device while somebody works on it.
    template <class Row>
    std::vector<Row> GetTable(std::string_view rowType, std::string_view tableLocation) const {
        return Rows<Row>(GetTextAsset(rowType, tableLocation));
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

    // A table's text; none when there is no such table.
    std::optional<std::string> GetTextAsset(std::string_view rowType) const;
    static std::optional<std::string> GetTextAsset(std::string_view rowType, std::string_view tableLocation);

private:
    std::string _tableLocation_;
    std::filesystem::path _testConfigPath_;

    // ---- Spare: the game does without these ----

    template <class Row>
    static std::vector<Row> Rows(const std::optional<std::string>& text) {
        return text ? DeSerialize<Row>(*text) : std::vector<Row>();
    }
    template <class Row>
    struct WrapperList {
        std::vector<Row> v;
        FIELDS(WrapperList, v)
    };
};
