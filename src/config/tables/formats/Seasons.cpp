/*
 * Checks seasons, whose days may lack a year or move with Easter. SeasonAt turns a season into two
 * dates for a given day, and both checks build on it. ExpectSeason should come first, since
 * ExpectApart catches no fault in a date.
 */
#include "config/tables/formats/Seasons.h"

#include <utility>

#include "util/formats/ColumnText.h"
#include "util/formats/TableDate.h"

// Both ends of the one that runs on this day, or comes next.
static std::pair<TableDate, TableDate> SeasonAt(Season season, const TableDate& day) {
    // The season is a copy, so the years filled in don't reach the caller's.
    FillYears(season.begin, season.end, day);
    return {TableDate::Read(season.begin), TableDate::Read(season.end)};
}

bool ExpectSeason(TableCheck& check, const Season& season) {
    const std::string fault = FaultOf([&] { SeasonAt(season, {2026, 1, 1}); });
    if (!check.Expect(fault.empty(), "{}: {}", season.columns, fault)) return false;
    const auto [begin, end] = SeasonAt(season, {2026, 1, 1});
    return check.Expect(begin.year && end.year, "{}: one of these days has no year", season.columns) &&
           check.Expect(begin < end, "{}: it is over before it begins", season.columns);
}

// Easter moves: it takes many years to see how far.
static bool BeginsWithin(const Season& season, const Season& other) {
    constexpr int firstYear = 2026, lastYear = 2064;
    for (int year = firstYear; year <= lastYear; ++year) {
        const TableDate begin = SeasonAt(season, {year, 1, 1}).first;
        const auto [otherBegin, otherEnd] = SeasonAt(other, begin);
        // The end is exclusive: beginning on the day the other ends is fine. Where the other
        // begins inside this one, only the swapped call tells.
        if (otherBegin <= begin && begin < otherEnd) return true;
    }
    return false;
}

void ExpectApart(TableCheck& check, const Season& season, const Season& other) {
    check.Expect(!BeginsWithin(season, other), "{}: it begins while another one is open, from {} to {}",
                 season.columns, other.begin, other.end);
}
