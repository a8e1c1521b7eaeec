#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Several values in one column of a table: "700,200#3,1". What can't be read throws std::invalid_argument,
// with a reason that the error line of the row can show.

// The parts between the separators; an empty text has none.
std::vector<std::string> ReadParts(std::string_view text, char separator);
int ReadNumber(std::string_view text);
std::vector<int> ReadNumbers(std::string_view text, char separator = ',');
// "201,500#101,5": two numbers in each part.
std::vector<std::pair<int, int>> ReadPairs(std::string_view text, char separator = '#', char inside = ',');
// "5", or "3,8" for anything in between: the smallest and the largest.
std::pair<int, int> ReadRange(std::string_view text);
// "19:00:00", as seconds of the day.
int ReadTime(std::string_view text);

// Reads a column, and names it in the reason: ReadColumn("days", row.days, ReadNumbers, '#').
template <class Read, class... Separators>
auto ReadColumn(const char* column, const std::string& text, Read read, Separators... separators) {
    try {
        return read(text, separators...);
    } catch (const std::invalid_argument& error) {
        throw std::invalid_argument(std::string(column) + ": " + error.what());
    }
}
// What reading throws, or nothing: for the check of a table.
template <class Action>
std::string FaultOf(Action read) {
    try {
        read();
        return {};
    } catch (const std::invalid_argument& error) {
        return error.what();
    }
}
