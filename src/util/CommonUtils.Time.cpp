/*
 * Reads the game's clocks and answers questions about days and hours. The questions about stamps
 * compare with GetCurTime, so a stamp of another clock would be off by the zone's offset.
 */
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"
#include "util/Utils.h"

namespace {

// Adding the day first carries over month and year: 31 January leads to 1 February. An hour
// outside 0 to 23 throws std::out_of_range.
DateTime ClockOfNextDay(const DateTime& time, int clock) {
    const DateTime next = time.AddDays(1);
    return {next.Year(), next.Month(), next.Day(), clock};
}

}  // namespace

std::int64_t CommonUtils::GetCurTime() { return DateTime::Now().Milliseconds(); }
std::int64_t CommonUtils::GetUTCTime() { return DateTime::UtcNow().Milliseconds(); }

std::int64_t CommonUtils::GetTimeStamp() { return Utils::GetTimeStamp(); }

DateTime CommonUtils::ConvertFromUnixTimestamp(std::int64_t milliseconds) {
    return DateTime::FromMilliseconds(milliseconds);
}

DateTime CommonUtils::GetTodayZero() { return DateTime::Now().Date(); }

bool CommonUtils::IsToday(std::int64_t timestamp) { return TimeUtils::IsSameDay(timestamp, GetCurTime()); }

bool CommonUtils::IsTimeOverNextClock(std::int64_t timestamp, int next_clock) {
    // A stamp of 10 May 22:00 with hour 5 is over from 11 May 05:00 on. A future stamp needs its
    // own test, because its difference would still be positive.
    return timestamp > GetCurTime() || TimeDiffToNextClock(timestamp, next_clock) <= 0;
}

std::int64_t CommonUtils::TimeOnNextClock(const DateTime& time, int next_clock) {
    return ClockOfNextDay(time, next_clock).Milliseconds();
}

std::int64_t CommonUtils::TimeDiffToNextClock(std::int64_t timestamp, int next_clock) {
    return TimeOnNextClock(ConvertFromUnixTimestamp(timestamp), next_clock) - GetCurTime();
}
