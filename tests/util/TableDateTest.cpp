/*
 * Tests the dates that tables contain: reading a full date with an optional time, and filling in
 * the years of a season given without them.
 */
#include "util/formats/TableDate.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

TEST(TableDateTest, ReadsOnlyDaysThatExist) {
    EXPECT_EQ(TableDate::Read("2026-12-1"), (TableDate{2026, 12, 1}));
    EXPECT_EQ(TableDate::Read("2026-12-01 18:05").Moment(), DateTime(2026, 12, 1, 18, 5));
    EXPECT_EQ(TableDate::Read("2028-02-29 18:05:09").Moment(), DateTime(2028, 2, 29, 18, 5, 9));
    // The 29 February fails here because 2026 is no leap year, while 2028 above is one. Hour 24, a
    // missing minute and a trailing space are refused as well.
    for (const char* text : {"", "2026", "2026-2-29", "2-29", "2026-13-1", "2026--1", "2026-12-1 24:00",
                             "2026-12-1 8", "2026-12-1 8:00 ", "1.12.2026", "2026-12-1-3"})
        EXPECT_THROW(TableDate::Read(text), std::invalid_argument) << text;
}

TEST(TableDateTest, ASeasonReturnsEveryYear) {
    // The season that is running is chosen, or else the next one. One minute into 1 June 2027 the
    // first season is over, so 2028 follows; in January 2027 the winter began in 2026. Days may
    // count from Easter: 5 April 2026 less 14 is 22 March, and plus 7 is 12 April.
    const struct {
        const char *start, *end;
        TableDate now;
        const char *from, *to;
    } cases[] = {
        {"3-1", "6-1", {2027, 2, 28}, "2027-3-1", "2027-6-1"},
        {"3-1", "6-1", {2027, 5, 31, 23, 59}, "2027-3-1", "2027-6-1"},
        {"3-1", "6-1", {2027, 6, 1, 0, 1}, "2028-3-1", "2028-6-1"},
        {"12-1", "3-1", {2027, 1, 15}, "2026-12-1", "2027-3-1"},
        {"12-1", "3-1", {2027, 4, 1}, "2027-12-1", "2028-3-1"},
        {"12-1", "3-1 6:30", {2028, 2, 29}, "2027-12-1", "2028-3-1 6:30:00"},
        {"2020-1-1", "2099-1-1", {2027, 4, 1}, "2020-1-1", "2099-1-1"},
        // The feast is on 5 April 2026, 28 March 2027 and 25 April 2038.
        {"easter-14", "easter+7", {2026, 4, 11}, "2026-3-22", "2026-4-12"},
        {"easter-14", "easter+7", {2026, 4, 12, 0, 1}, "2027-3-14", "2027-4-4"},
        {"easter-14", "easter+7", {2038, 1, 1}, "2038-4-11", "2038-5-2"},
    };
    for (const auto& [start, end, now, from, to] : cases) {
        std::string first = start, last = end;
        // Both texts are changed in place, hence the copies. Dates that have a year stay as they
        // are.
        FillYears(first, last, now);
        EXPECT_EQ(first + " to " + last, std::string(from) + " to " + to);
    }
}

}  // namespace
