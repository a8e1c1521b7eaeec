/*
 * Takes the texts of table columns apart in layers. ReadParts cuts at a separator, ReadNumber
 * converts one part, and ReadNumbers joins the two for pairs, ranges and times. Misfits are thrown
 * as std::invalid_argument, the one type that ReadColumn and FaultOf catch.
 */
#include "util/formats/ColumnText.h"
#include "engine/data/NumberIn.h"

#include <algorithm>
#include <stdexcept>

std::vector<std::string> ReadParts(std::string_view text, char separator) {
    std::vector<std::string> parts;
    while (!text.empty()) {
        const std::size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == text.npos) break;
        text.remove_prefix(end + 1);
        // A separator at the very end has an empty part behind it, which the loop would miss: "a,"
        // gives "a" and "".
        if (text.empty()) parts.emplace_back();
    }
    return parts;
}

int ReadNumber(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t\n"), last = text.find_last_not_of(" \t\n");
    // For a text of nothing but blanks, substr would throw std::out_of_range, which ReadColumn
    // lets through without naming the column.
    const auto number = NumberIn<int>(first == text.npos ? "" : text.substr(first, last - first + 1));
    if (!number) throw std::invalid_argument("\"" + std::string(text) + "\" is no whole number");
    return *number;
}

std::vector<int> ReadNumbers(std::string_view text, char separator) {
    std::vector<int> numbers;
    for (const std::string& part : ReadParts(text, separator)) numbers.push_back(ReadNumber(part));
    return numbers;
}

std::vector<std::pair<int, int>> ReadPairs(std::string_view text, char separator, char inside) {
    std::vector<std::pair<int, int>> pairs;
    for (const std::string& part : ReadParts(text, separator)) {
        const std::vector<int> values = ReadNumbers(part, inside);
        if (values.size() != 2) throw std::invalid_argument("\"" + part + "\": two values are expected");
        pairs.emplace_back(values[0], values[1]);
    }
    return pairs;
}

std::pair<int, int> ReadRange(std::string_view text) {
    const std::vector<int> ends = ReadNumbers(text);
    if (ends.size() != 1 && ends.size() != 2)
        throw std::invalid_argument("\"" + std::string(text) + "\": one number or two are expected");
    // A single number is both front and back, so "5" gives 5 and 5; "8,3" gives 3 and 8. The
    // return type copies the values before the vector they refer to is gone.
    return std::minmax(ends.front(), ends.back());
}

int ReadTime(std::string_view text) {
    const std::vector<int> time = ReadNumbers(text, ':');
    const auto isIn = [&](std::size_t part, int end) { return time[part] >= 0 && time[part] < end; };
    // The count comes first, as isIn reads the parts without checking that they exist.
    if (time.size() != 3 || !isIn(0, 24) || !isIn(1, 60) || !isIn(2, 60))
        throw std::invalid_argument("\"" + std::string(text) + "\" is no time like 19:00:00");
    // 19:00:00 gives 68400.
    return (time[0] * 60 + time[1]) * 60 + time[2];
}
