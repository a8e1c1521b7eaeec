#include "util/formats/TableDate.h"

#include <fmt/format.h>

#include <chrono>
#include <stdexcept>
#include <vector>

#include "util/formats/ColumnText.h"

TableDate TableDate::Read(const std::string& text) {
    const auto refuse = [&] { return std::invalid_argument("\"" + text + "\" is no date like 2026-12-1"); };
    const std::vector<std::string> parts = ReadParts(text, ' ');
    if (parts.empty() || parts.size() > 2) throw refuse();
    std::vector<int> date = ReadNumbers(parts[0], '-');
    if (date.size() == 2) date.insert(date.begin(), 0);
    std::vector<int> time = parts.size() == 2 ? ReadNumbers(parts[1], ':') : std::vector{0, 0};
    if (time.size() == 2) time.push_back(0);
    if (date.size() != 3 || time.size() != 3) throw refuse();

    constexpr int usualYear = 2001;  // What returns every year has to be there in each of them.
    const TableDate read{date[0], date[1], date[2], time[0], time[1], time[2]};
    const std::chrono::year_month_day day{std::chrono::year(read.year ? read.year : usualYear),
                                          std::chrono::month(unsigned(read.month)),
                                          std::chrono::day(unsigned(read.day))};
    const bool isTime = read.hour >= 0 && read.hour < 24 && read.minute >= 0 && read.minute < 60 &&
                        read.second >= 0 && read.second < 60;
    if (!day.ok() || !isTime) throw refuse();
    return read;
}

std::string TableDate::Text() const {
    const std::string date = fmt::format("{}-{}-{}", year, month, day);
    const bool hasTime = hour != 0 || minute != 0 || second != 0;
    return hasTime ? fmt::format("{} {}:{:02}:{:02}", date, hour, minute, second) : date;
}

void FillYears(std::string& start, std::string& end, const TableDate& now) {
    TableDate from = TableDate::Read(start), to = TableDate::Read(end);
    if (from.year != 0 || to.year != 0) return;
    const int turns = to < from ? 1 : 0;
    from.year = now.year - 1;
    to.year = from.year + turns;
    while (to < now) ++from.year, ++to.year;
    start = from.Text();
    end = to.Text();
}
