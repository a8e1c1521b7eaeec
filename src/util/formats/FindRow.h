#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "engine/system/Log.h"

// The first row whose column has this value, or none. Whoever expects one says what the error line reads.
template <class Row, class Type, class Value>
const Row* FindRow(const std::vector<Row>& rows, Type Row::*column, const Value& value,
                   const char* error = nullptr) {
    const auto found = std::ranges::find(rows, value, column);
    if (found != rows.end()) return &*found;
    if (error) Log::Error(fmt::format(fmt::runtime(error), value));
    return nullptr;
}
// The row of this number.
template <class Row>
const Row* FindRow(const std::vector<Row>& rows, int id, const char* error = nullptr) {
    return FindRow(rows, &Row::id, id, error);
}

// Looks through the same section of several tables; the first that has it answers.
template <class Table, class Row>
const Row* FindRow(const std::vector<const Table*>& tables, std::vector<Row> Table::*section,
                   int Row::*column, int value, const char* error) {
    for (const Table* table : tables)
        if (const Row* found = FindRow(table->*section, column, value)) return found;
    Log::Error(fmt::format(fmt::runtime(error), value));
    return nullptr;
}

// All of them, in the order of the table.
template <class Row>
std::vector<const Row*> FindRows(const std::vector<Row>& rows, int Row::*column, int value) {
    std::vector<const Row*> found;
    for (const Row& row : rows)
        if (row.*column == value) found.push_back(&row);
    return found;
}
