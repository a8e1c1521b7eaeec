#pragma once

#include <vector>

#include "home/formats/HomeTable.h"
#include "util/DebugUtil.h"

// The first row whose column has this value, or none.
template <class Row>
const Row* FindRow(const std::vector<Row>& rows, int Row::*column, int value) {
    for (const Row& row : rows)
        if (row.*column == value) return &row;
    return nullptr;
}

// Finds it for callers who expect it: without it there is an error line.
template <class Row>
const Row* FindRow(const std::vector<Row>& rows, int Row::*column, int value, const char* error) {
    const Row* found = FindRow(rows, column, value);
    if (!found) DebugUtil::LogError(error, value);
    return found;
}

// Looks through several tables; the first that has it answers.
template <class Row>
const Row* FindRow(const std::vector<const HomeTable*>& tables, std::vector<Row> HomeTable::*section,
                   int Row::*column, int value, const char* error) {
    for (const HomeTable* table : tables)
        if (const Row* found = FindRow(table->*section, column, value)) return found;
    DebugUtil::LogError(error, value);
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
