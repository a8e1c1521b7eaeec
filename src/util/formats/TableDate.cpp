/*
 * Reads and writes dates as tables hold them, and gives seasons that return every year the years
 * in which they run. Year 0 marks a date without a year: Read sets it, and InYear replaces it with
 * the year wanted. FillYears tries one year after another through InYear, then writes both ends
 * back through Text in a form that Read takes again.
 */
#include "util/formats/TableDate.h"

#include <fmt/format.h>

#include <chrono>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>
#include <vector>

#include "util/formats/ColumnText.h"

TableDate TableDate::Read(const std::string& text) {
    const auto refuse = [&] { return std::invalid_argument("\"" + text + "\" is no date like 2026-12-1"); };
    const std::vector<std::string> parts = ReadParts(text, ' ');
    if (parts.empty() || parts.size() > 2) throw refuse();
    std::vector<int> date = ReadNumbers(parts[0], '-');
    // "12-1" has only two numbers, so year 0 goes in front and the three parts line up.
    if (date.size() == 2) date.insert(date.begin(), 0);
    std::vector<int> time = parts.size() == 2 ? ReadNumbers(parts[1], ':') : std::vector{0, 0};
    if (time.size() == 2) time.push_back(0);
    if (date.size() != 3 || time.size() != 3) throw refuse();

    constexpr int usualYear = 2001;  // What returns every year has to be there in each of them.
    const TableDate read{date[0], date[1], date[2], time[0], time[1], time[2]};
    // 2001 is no leap year, so "2-29" is refused, while "2024-2-29" passes.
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
    // Midnight is left out, so "2026-12-1 0:00" comes back as "2026-12-1".
    const bool hasTime = hour != 0 || minute != 0 || second != 0;
    return hasTime ? fmt::format("{} {}:{:02}:{:02}", date, hour, minute, second) : date;
}

// The feast by the Gregorian calendar: the Sunday after the first full moon of spring.
static std::chrono::sys_days EasterOf(int year) {
    const int century = year / 100, golden = year % 19;
    const int epact = (century - century / 4 - (8 * century + 13) / 25 + 19 * golden + 15) % 30;
    const int moon = epact - epact / 28 * (1 - epact / 28 * (29 / (epact + 1)) * ((21 - golden) / 11));
    const int weekday = (year + year / 4 + moon + 2 - century + century / 4) % 7;
    // For 2024 moon is 4 and weekday 1, so March 28 plus 3 days gives March 31. Sums beyond March
    // run on into April.
    return std::chrono::sys_days(std::chrono::year(year) / 3 / 28) + std::chrono::days(moon - weekday);
}

// A date that returns every year, in this one; none when it has a year of its own.
static std::optional<TableDate> InYear(const std::string& text, int year) {
    constexpr std::string_view feast = "easter";
    if (text.starts_with(feast)) {
        // The plus is skipped, but a minus stays as the sign of the number: "easter-14" adds -14
        // days, which is March 17 in 2024.
        const bool isAfter = text.size() > feast.size() && text[feast.size()] == '+';
        const int days = ReadNumber(text.substr(feast.size() + (isAfter ? 1 : 0)));
        const std::chrono::year_month_day day = EasterOf(year) + std::chrono::days(days);
        return TableDate{year, int(unsigned(day.month())), int(unsigned(day.day()))};
    }
    TableDate date = TableDate::Read(text);
    return std::exchange(date.year, year) == 0 ? std::optional(date) : std::nullopt;
}

void FillYears(std::string& start, std::string& end, const TableDate& now) {
    // Begins a year early, for a season may have started last year: from "12-20" to "1-6", on
    // 2026-1-3, gives 2025-12-20 to 2026-1-6. On 2026-1-10 that end has passed, so the loop goes
    // on to 2026-12-20 and 2027-1-6.
    int year = now.year - 1;
    auto from = InYear(start, year), to = InYear(end, year);
    if (!from || !to) return;
    const int turns = *to < *from ? 1 : 0;
    while (*(to = InYear(end, year + turns)) < now) ++year;
    start = InYear(start, year)->Text();
    end = to->Text();
}
