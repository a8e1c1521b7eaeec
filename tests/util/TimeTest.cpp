/*
 * Sets the clock and the time zone by hand and compares what several utility classes make of them:
 * Unix time, local time, day borders and texts. A test that needs a certain moment calls Stand or
 * sets TZ itself. Both last for the whole process, so no test may count on the zone that another
 * has left behind.
 */
#include <gtest/gtest.h>
#include <stdlib.h>
#include <time.h>

#include "assets/spare/myHelp.h"
#include "network/TavikUtils.h"
#include "support/Day.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

namespace {

// In milliseconds. 64 bits are needed: the 30 days used below are 2,592,000,000, more than 32 bits
// hold.
constexpr std::int64_t second = 1000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;

// A player's device: where it stands, and what its clock says there.
void Stand(const char* zone, const DateTime& localTime) {
    // The zone comes first, for a local time names a moment only within a zone, and tzset makes
    // the C library read TZ again.
    setenv("TZ", zone, 1);
    tzset();
    SetDate(localTime);
}

// POSIX rules, which need no zone database. The sign counts westwards: CET-1 is one hour ahead of
// UTC, EST5 five behind. M3.5.0 is the last Sunday of March; the change is at two o'clock unless a
// slash names another hour.
constexpr const char* berlin = "CET-1CEST,M3.5.0,M10.5.0/3";
constexpr const char* newYork = "EST5EDT,M3.2.0,M11.1.0";

TEST(ClockTest, CountsLocalTimeAndUnixTimeApart) {
    const DateTime summer(2024, 7, 1, 12), winter(2024, 1, 1, 12);
    const struct {
        const char* zone;
        DateTime time;
        // local holds the whole offset, stamp just the hour of summer time: 2 and 1 for Berlin in
        // July.
        std::int64_t local, stamp;  // How far the two are ahead of Unix time, in hours.
    } cases[] = {
        {"UTC0", summer, 0, 0}, {berlin, winter, 1, 0}, {berlin, summer, 2, 1}, {newYork, winter, -5, 0}};
    for (const auto& [zone, time, local, stamp] : cases) {
        Stand(zone, time);
        const std::int64_t unix = CommonUtils::GetUTCTime();
        EXPECT_EQ(CommonUtils::ConvertFromUnixTimestamp(CommonUtils::GetCurTime()), time) << zone;
        EXPECT_EQ(CommonUtils::GetCurTime() - unix, local * hour) << zone;
        EXPECT_EQ(CommonUtils::GetTimeStamp() - unix, stamp * hour) << zone;
        EXPECT_EQ(Utils::GetTimeStampSeconds() - Utils::TotalSeconds(), stamp * 3600) << zone;
        EXPECT_EQ(TimeUtils::GetTimeStamp(), Utils::GetTimeStampSeconds()) << zone;
    }
}

TEST(ClockTest, KeepsTheRightTimeWhenClocksAreChanged) {
    setenv("TZ", berlin, 1);
    tzset();
    // In the night to the last Sunday of March there is no half past two; in that of October there are two.
    const struct {
        // The cases stand on both sides of the two changes. They leave out 02:00 to 02:59 in
        // October, which fits two moments in UTC, so that ToUtc has one right answer.
        DateTime utc, local;
    } cases[] = {{{2024, 3, 31, 0, 59}, {2024, 3, 31, 1, 59}},
                 {{2024, 3, 31, 1, 0}, {2024, 3, 31, 3, 0}},
                 {{2024, 10, 26, 23, 59}, {2024, 10, 27, 1, 59}},
                 {{2024, 10, 27, 2, 0}, {2024, 10, 27, 3, 0}}};
    for (const auto& [utc, local] : cases) {
        EXPECT_EQ(utc.ToLocal(), local) << utc.Text("MM-dd HH:mm");
        EXPECT_EQ(local.ToUtc(), utc) << utc.Text("MM-dd HH:mm");
    }
}

TEST(DayTest, ComesBackAtItsHourOfTheNextDay) {
    const struct {
        DateTime taken;
        int clock;
        DateTime now;
        // Milliseconds from now until the hour clock on the day after taken, negative once it has
        // passed. Taken on 1 May at 0:30 with clock 3, the gift is due on 2 May at three, so at
        // three on 1 May a whole day is left.
        std::int64_t left;
    } cases[] = {{{2024, 5, 1, 23, 59}, 0, {2024, 5, 1, 23, 59, 30}, 30 * second},
                 {{2024, 5, 1, 23, 59}, 0, {2024, 5, 2}, 0},
                 {{2024, 5, 1, 0, 30}, 3, {2024, 5, 1, 3, 0}, day},
                 {{2024, 12, 31, 20}, 3, {2025, 1, 1, 2}, hour},
                 {{2024, 2, 28, 20}, 1, {2024, 2, 29, 1, 0, 1}, -second},
                 // The night has 23 hours, and the gift waits for three by the player's clock all the same.
                 {{2024, 3, 30, 12}, 3, {2024, 3, 31, 3}, 0}};
    for (const auto& [taken, clock, now, left] : cases) {
        Stand(berlin, now);
        EXPECT_EQ(CommonUtils::TimeDiffToNextClock(taken.Milliseconds(), clock), left)
            << now.Text("yyyy-MM-dd");
        EXPECT_EQ(CommonUtils::IsTimeOverNextClock(taken.Milliseconds(), clock), left <= 0);
    }
    EXPECT_TRUE(CommonUtils::IsTimeOverNextClock(0, 3));  // Never taken.
    // Taken 30 days from now. This counts as over, or a player whose clock has been put right
    // would wait for a month.
    const std::int64_t ahead = CommonUtils::GetCurTime() + 30 * day;
    EXPECT_TRUE(CommonUtils::IsTimeOverNextClock(ahead, 3)) << "the clock was wrong then";
}

TEST(DayTest, ANewYearIsALaterDay) {
    const DateTime silvester(2024, 12, 31, 23), newYear(2025, 1, 1, 1);
    // The first argument is the later time. Day 1 is less than day 31 and January less than
    // December, so the year has to decide.
    EXPECT_TRUE(CommonUtils::IsDateTimeNextDayLeast(newYear, silvester));
    EXPECT_FALSE(CommonUtils::IsDateTimeNextDayLeast(silvester, newYear));
    EXPECT_FALSE(CommonUtils::IsDateTimeNextDayLeast(silvester, silvester.Date()));

    Stand(berlin, {2025, 1, 1, 0, 30});  // Half an hour before midnight, UTC.
    // Tomorrow goes by UTC, where it is still 31 December; by the player's clock it would be 2
    // January.
    EXPECT_EQ(DateTime::FromMilliseconds(Utils::GetTomorrowTimestamp() * 1000), DateTime(2025, 1, 1));
    // Just one second apart, but 86399 ends a day and 86400 begins the next: borders count, not
    // elapsed hours.
    EXPECT_EQ(Utils::GetDayInterval(86400, 86399), 1);
}

// Half past eight in the evening in New York is next year by UTC.
TEST(ClockTest, TheLastEveningOfAYear) {
    Stand(newYork, {2024, 12, 31, 20, 30, 15});
    const DateTime midnight(2025, 1, 1), now(2025, 1, 1, 1, 30, 15);
    EXPECT_EQ(Utils::Now(), now);
    EXPECT_EQ(Utils::ParseTime(Utils::TotalSeconds()), now);
    EXPECT_EQ(Utils::ParseTimeMilliSecond(Utils::TotalMilliseconds()), now);
    EXPECT_EQ(Utils::ParseTimeFromNow(-(3600 + 30 * 60 + 15)), midnight);
    EXPECT_EQ(Utils::PastTime(midnight), 5415);
    EXPECT_EQ(Utils::Countdown(midnight), -5415);
    EXPECT_EQ(Utils::Countdown(Utils::TotalSeconds() + 60), 60);
    EXPECT_EQ(CommonUtils::ConvertDateTimeToTimeStamp(now), CommonUtils::GetUTCTime());
    EXPECT_EQ(DebugUtil::GetLogString("{0} rooms", 3), "20:30:15.000 3 rooms");

    const std::int64_t today = midnight.Milliseconds();  // Seven in the evening here.
    EXPECT_TRUE(TavikUtils::IsSameDayWithToday(today));
    // Five hours on, it is midnight in New York. So this "today" is the player's own, while
    // IsSameDay below goes by UTC.
    EXPECT_FALSE(TavikUtils::IsSameDayWithToday(today + 5 * hour));
    EXPECT_TRUE(TavikUtils::IsSameDay(today, today + day - 1));
    EXPECT_FALSE(TavikUtils::IsSameDay(today, today - 1));
    // -1 lies in the last day of 1969; a division that rounds towards zero would put both into day
    // 0.
    EXPECT_FALSE(TavikUtils::IsSameDay(-1, 0));
}

TEST(ClockTest, KnowsDatesBefore1970) {
    Stand(newYork, {2024, 1, 1});
    const DateTime moon(1969, 7, 20, 20, 17, 40);
    // 165 days before 1970 are 14,256,000 seconds, less the 73,060 of 20:17:40.
    const std::int64_t landing = -14182940;  // Seconds.
    EXPECT_EQ(TavikUtils::DateTime2Seconds(moon), landing);
    EXPECT_EQ(TavikUtils::DateTime2MilliSeconds(moon), landing * 1000);
    EXPECT_EQ(TavikUtils::Second2Datetime(landing), moon);
    EXPECT_EQ(TavikUtils::Millisecond2Datetime(landing * 1000), moon);
    EXPECT_EQ(TimeSpanExtensions::GetDateTimeString(landing), "1969/7/20 20:17:40");
    // Local time from here on, five hours behind the UTC of the line before.
    EXPECT_EQ(TimeUtils::GetDateByTimeStamp(-1), "1969-12-31  18:59:59");
    EXPECT_EQ(myHelp::UnixTimeToDateTime(-1).Text("yyyy-MM-dd HH:mm:ss.fff"), "1969-12-31 18:59:59.999");
}

TEST(TimeTextTest, ACountdownEndsWithItsOwnText) {
    Stand(berlin, {2024, 7, 1, 12});
    const std::pair<int, const char*> cases[] = {{-5, "over"},     {0, "over"},        {1, "00:01"},
                                                 {3599, "59:59"},  {3661, "01:01:01"}, {86400, "1d"},
                                                 {90000, "1d 01h"}};
    for (const auto& [left, text] : cases) {
        bool hasEnded = false;
        // The target is a moment, not a span, hence the present is added. The call reports through
        // hasEnded, which turns true at zero seconds left.
        EXPECT_EQ(TavikUtils::CountDown(Utils::TotalSeconds() + left, hasEnded, "over", true), text);
        EXPECT_EQ(hasEnded, left < 1);
    }
    EXPECT_EQ(TimeSpanExtensions::GetTimeStringBy_DHMS(90061), "1D:01:01:01");
    EXPECT_EQ(TimeSpanExtensions::GetTimeStringBy_DHMS(-5), "0D:00:00:00");
    // Takes milliseconds and shows hours and minutes: the 59 seconds are dropped, and a day runs
    // on into the hours, 24 + 1.
    EXPECT_EQ(myHelp::TimeSpanToString(59 * second), "00:00");
    EXPECT_EQ(myHelp::TimeSpanToString(day + 61 * minute), "25:01");
}

TEST(TimeTextTest, ShowsTheLargestUnits) {
    const struct {
        std::int64_t time;
        // countdown turns to hours only above a full hour and rounds days up, so a day and a
        // second is 2D; left turns at the full hour and rounds down.
        const char *countdown, *left, *clock, *shortClock;
    } cases[] = {{0, "00:00", "--:--", "00:00:00", "00:00:00"},
                 {90 * second, "01:30", "01:30", "00:01:30", "00:01:30"},
                 {hour - 1, "59:59", "59:59", "00:59:59", "00:59:59"},
                 {hour, "60:00", "01h00m", "01:00:00", "01:00:00"},
                 {hour + second, "01h00m", "01h00m", "01:00:01", "01:00:01"},
                 {day, "24h00m", "01d", "1d 00:00", "1d"},
                 {day + second, "2D", "01d", "1d 00:00", "1d"},
                 {day + 30 * minute, "2D", "01d", "1d 00:30", "1d 1h"},
                 {2 * day + 5 * hour, "3D", "02d", "2d 05:00", "2d 5h"}};
    for (const auto& [time, countdown, left, clock, shortClock] : cases) {
        EXPECT_EQ(CommonUtils::ConvertMSDiff2Time(time), countdown);
        EXPECT_EQ(CommonUtils::GetLeftTimeString(time), left);
        EXPECT_EQ(CommonUtils::FormatLongToTimeStr(time), clock);
        EXPECT_EQ(CommonUtils::FormatLongToTimeStr(time, false), shortClock);
    }
    EXPECT_EQ(CommonUtils::GetLeftTimeString(-hour), "--:--");
}

TEST(TimeTextTest, FillsAPattern) {
    // The largest unit in the pattern takes in all above it: 3725 seconds are 62 minutes without
    // %hh, but 1 hour and 2 minutes with it.
    EXPECT_EQ(Utils::GetTimeString("%mm:%ss", 3725), "62:05");
    EXPECT_EQ(Utils::GetTimeString("%hh:%mm:%ss", 3725), "01:02:05");
    EXPECT_EQ(Utils::GetTimeString("%hh:%mm:%ss", 90000), "25:00:00");
    EXPECT_EQ(Utils::GetTimeString("%dd %hh", 90000), "01 01");
    EXPECT_EQ(Utils::GetTimeString("%d days, %h hours", 90000), "1 days, 1 hours");
    // %ms must be recognised before %m, or this would give minutes and an s.
    EXPECT_EQ(Utils::GetTimeString("%ms", 90), "90000");
    EXPECT_EQ(Utils::GetTimeString("%m:%ss.%ms", 90), "1:30.0");

    EXPECT_EQ(TimeUtils::GetTimeString(3599, false), "59m59s");
    EXPECT_EQ(TimeUtils::GetTimeString(3600, false), "1h00m");
    EXPECT_EQ(TimeUtils::GetTimeString(90000, false), "1d01h");
    // With true only the largest unit is shown, cut off and not rounded up to a day.
    EXPECT_EQ(TimeUtils::GetTimeString(86399, true), "23h");

    Stand(newYork, {2024, 7, 4, 9, 5, 7});
    EXPECT_EQ(Utils::GetTimeStampDateString(Utils::TotalMilliseconds(), "yyyy-MM-dd HH:mm:ss"),
              "2024-07-04 09:05:07");
}

}  // namespace
