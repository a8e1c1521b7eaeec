#include "ads/formats/ActivityControlRow.h"

#include <stdexcept>
#include <utility>

#include "util/formats/ColumnText.h"
#include "util/formats/TableDate.h"

// Both ends of the season that runs on this day, or comes next.
static std::pair<TableDate, TableDate> SeasonAt(const ActivityControlDataJson& row, const TableDate& day) {
    std::string open = row.open_time, end = row.end_time;
    FillYears(open, end, day);
    return {TableDate::Read(open), TableDate::Read(end)};
}

// Events answer for each other where the game asks them, so there is one at a time. Easter moves: it takes
// many years to see how far.
static bool Meets(const ActivityControlDataJson& row, const ActivityControlDataJson& other) {
    constexpr int firstYear = 2026, lastYear = 2064;
    for (int year = firstYear; year <= lastYear; ++year) {
        const TableDate begin = SeasonAt(row, {year, 1, 1}).first;
        const auto [otherBegin, otherEnd] = SeasonAt(other, begin);
        if (otherBegin <= begin && begin < otherEnd) return true;
    }
    return false;
}

std::string ActivityControlDataJson::Fault(const std::vector<ActivityControlDataJson>& all) const {
    try {
        const auto [begin, end] = SeasonAt(*this, {2026, 1, 1});
        if (begin.year == 0 || end.year == 0) return "open_time, end_time: one of them has no year";
        if (end <= begin) return "end_time: it is over before it begins";
        if (res_name.empty()) return "res_name: it is missing";
        for (const ActivityControlDataJson& other : all)
            if (other.activity != activity && FaultOf([&] { SeasonAt(other, {2026, 1, 1}); }).empty() &&
                Meets(*this, other))
                return "open_time: it begins while event " + std::to_string(other.activity) + " is open";
    } catch (const std::invalid_argument& error) {
        return error.what();
    }
    return {};
}
