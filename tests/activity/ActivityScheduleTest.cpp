/*
 * Checks the calendar of the events: which of them a player finds open at a given moment, when his
 * own opening ends, and which tables are refused. The first test builds a saved state for each
 * case and gives it to EventsToOpen together with the date and the wins. The other two need no
 * saved state: EndOfOpening works out a date from one row, and the table reader counts the faults
 * in a text with two events.
 */
#include "activity/ActivitySchedule.h"

#include <gtest/gtest.h>

#include <string>

#include "ads/formats/ActivityControlRow.h"
#include "ads/formats/AdTable.h"
#include "config/tables/formats/TableReader.h"
#include "storage/records/StorageActivity.h"

namespace {

constexpr int beach = 1;

// An event of each summer, for players with thirty wins.
const std::vector<ActivityControlDataJson> schedule = {{.activity = beach,
                                                        .open_time = "6-21",
                                                        .end_time = "8-15",
                                                        .open_level = 30,
                                                        .res_name = "SummerBeach"}};

// The end day itself is closed: 8-14 at 23:59 still counts, 8-15 at midnight doesn't. Thirty wins
// are needed to join, not to stay. The end that was saved for a player goes before that of the
// schedule, whether it is earlier (6-30) or later (8-20).
TEST(ActivityScheduleTest, OpensAnEventInEachOfItsSeasons) {
    const struct {
        const char* when;
        const char *joined, *until;  // The opening that the player has joined before; none when empty.
        DateTime now;
        int wins;
        const char* opens;  // Its opening; empty for none.
    } cases[] = {{"a day before", "", "", {2027, 6, 20, 23, 59}, 30, ""},
                 {"the first minute", "", "", {2027, 6, 21}, 30, "2027-6-21"},
                 {"the last minute", "", "", {2027, 8, 14, 23, 59}, 30, "2027-6-21"},
                 {"over", "", "", {2027, 8, 15}, 30, ""},
                 {"too few wins", "", "", {2027, 7, 1}, 29, ""},
                 {"goes on, whatever the level says", "2027-6-21", "2027-8-15", {2027, 7, 1}, 0, "2027-6-21"},
                 {"his own days are over", "2027-6-21", "2027-6-30", {2027, 7, 1}, 30, ""},
                 {"his own days go on", "2027-6-21", "2027-8-20", {2027, 8, 16}, 30, "2027-6-21"},
                 {"the next year", "2027-6-21", "2027-8-15", {2028, 7, 1}, 30, "2028-6-21"},
                 {"the clock was ahead", "2040-6-21", "2040-8-15", {2027, 7, 1}, 30, "2027-6-21"},
                 {"the clock was ahead, and no event now", "2040-6-21", "2040-8-15", {2027, 10, 1}, 30, ""},
                 {"a date that is none", "summer", "later", {2027, 10, 1}, 30, ""},
                 {"a date that is none, in summer", "summer", "later", {2027, 7, 1}, 30, "2027-6-21"}};
    for (const auto& [when, joined, until, now, wins, opens] : cases) {
        SCOPED_TRACE(when);
        StorageActivity saved;
        // Without a date no entry is added at all, which is another case than an entry whose text
        // is no date.
        if (*joined) {
            const auto opening = saved.ActivityOpenStates.Add(beach);
            opening->OpenDate = std::string(joined);
            opening->EndDate = std::string(until);
        }
        const auto open = EventsToOpen(schedule, saved.ActivityOpenStates, now, wins);
        EXPECT_EQ(open.empty() ? "" : open.front().open_time, opens);
    }
}

TEST(ActivityScheduleTest, WhoeverHasDaysForHimselfHasThemWhole) {
    // The day of joining is not counted. Three days from the 5th at 23:59 are the 6th, 7th and
    // 8th, so the end is the beginning of the 9th.
    EXPECT_EQ(EndOfOpening({.end_time = "2021-7-30", .last_time = 3, .last_type = 1}, {2021, 7, 5, 23, 59}),
              "2021-7-9");
    // Without a last_type the three days are ignored and the end of the row stands.
    EXPECT_EQ(EndOfOpening({.end_time = "2021-7-30", .last_time = 3}, {2021, 7, 5}), "2021-7-30");
}

TEST(ActivityScheduleTest, TwoEventsNeverMeet) {
    // Easter falls between 22 March and 25 April, so the first event can begin as early as 8 March
    // and end as late as 2 May. The second one has to keep clear of that whole span.
    const auto faults = [](const std::string& begin, const std::string& end) {
        return Tables::Faults<AdTable>(
                   R"({"activitycontrol": [
                       {"activity": 1, "open_time": "easter-14", "end_time": "easter+7", "res_name": "A"},
                       {"activity": 2, "open_time": ")" +
                       begin + R"(", "end_time": ")" + end + R"(", "res_name": "B"}]})",
                   {})
            .size();
    };
    EXPECT_EQ(faults("1-28", "2-18"), 0u);
    EXPECT_EQ(faults("12-3", "1-7"), 0u);
    EXPECT_EQ(faults("5-1", "5-20"), 1u) << "in years with a late Easter";
    EXPECT_EQ(faults("2-1", "3-12"), 1u) << "and with an early one";
    // The last two are faults of the row itself: a span without a day in it, and an end that is no
    // date.
    EXPECT_EQ(faults("2-1", "2-1"), 1u);
    EXPECT_EQ(faults("2-1", "soon"), 1u);
}

}  // namespace
