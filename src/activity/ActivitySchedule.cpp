#include "activity/ActivitySchedule.h"

#include "ads/formats/ActivityControlRow.h"
#include "storage/records/StorageActivity.h"
#include "util/formats/TableDate.h"

std::optional<DateTime> ReadSavedDate(const std::string& text) {
    try {
        const TableDate date = TableDate::Read(text);
        return date.year == 0 ? std::nullopt : std::optional(date.Moment());
    } catch (const std::exception&) {
        return {};
    }
}

// A player who has some days for himself has them whole, however late on the first one he comes.
std::string EndOfOpening(const ActivityControlDataJson& row, const DateTime& now) {
    constexpr int ownDays = 1;
    if (row.last_type != ownDays) return row.end_time;
    return TableDate::Of(now.Date().AddDays(row.last_time + 1)).Text();
}

// An opening that is still to come was joined with a clock that was ahead.
static bool IsOpen(const std::string& begin, const std::string& end, const DateTime& now) {
    const auto first = ReadSavedDate(begin), last = ReadSavedDate(end);
    return first && last && *first <= now && now < *last;
}

std::vector<ActivityControlDataJson> EventsToOpen(
    const std::vector<ActivityControlDataJson>& schedule,
    const StorageDictionary<int, StorageActivityOpenData>& joined, const DateTime& now, int wins) {
    std::vector<ActivityControlDataJson> open;
    for (ActivityControlDataJson row : schedule) {
        FillYears(row.open_time, row.end_time, TableDate::Of(now));
        const auto own = joined.Get(row.activity);
        const bool isNew = !own || own->OpenDate.Get() != row.open_time;
        if (isNew && wins >= row.open_level && IsOpen(row.open_time, row.end_time, now)) {
            open.push_back(row);
        } else if (own && IsOpen(own->OpenDate, own->EndDate, now)) {
            row.open_time = own->OpenDate;
            row.end_time = own->EndDate;
            open.push_back(row);
        }
    }
    return open;
}
