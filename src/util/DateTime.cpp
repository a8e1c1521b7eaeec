/*
 * Does calendar arithmetic on one number, the milliseconds since 1970 on a clock that the object
 * itself doesn't know. Year, month and the other parts are worked out anew at each call. Changes
 * go through FromMilliseconds, which keeps the number within a fixed span, so the sums here can't
 * overflow. Only the conversions between UTC and local time ask the system for its zone.
 */
#include "util/DateTime.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <map>
#include <stdexcept>

#include "engine/time/Clock.h"

namespace {

using namespace std::chrono;

constexpr std::int64_t dayLength = 24LL * 60 * 60 * 1000;
// Eight thousand years, in milliseconds. A changed progress may hold any number where a time is expected.
constexpr std::int64_t longest = 8000 * 365 * dayLength;

// Rounds down, not towards zero, so that times before 1970 fall on the right day: -1 ms belongs to
// 31 December 1969.
sys_days DayOf(std::int64_t milliseconds) {
    return floor<days>(sys_time<std::chrono::milliseconds>(std::chrono::milliseconds(milliseconds)));
}
year_month_day CalendarOf(std::int64_t milliseconds) { return DayOf(milliseconds); }

// Lies between 0 and one day less a millisecond, before 1970 too: -1 gives 86399999, which is
// 23:59:59.999. Hour, Minute and the like rely on that.
std::int64_t TimeOfDay(std::int64_t milliseconds) {
    return milliseconds - DayOf(milliseconds).time_since_epoch().count() * dayLength;
}

// How far local time is ahead of UTC at this moment. The system's C++ library knows no time zones.
std::int64_t OffsetAt(std::int64_t utc) {
    const std::time_t seconds = floor<std::chrono::seconds>(std::chrono::milliseconds(utc)).count();
    std::tm local{};
    localtime_r(&seconds, &local);
    return local.tm_gmtoff * 1000LL;
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    const year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    // The calendar check knows the lengths of months and leap years, so 30 February throws. A leap
    // second, 60, is refused as well.
    if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw std::out_of_range("no such date or time");
    milliseconds_ =
        sys_days(date).time_since_epoch().count() * dayLength + ((hour * 60 + minute) * 60LL + second) * 1000;
}

DateTime DateTime::FromMilliseconds(std::int64_t milliseconds) {
    DateTime time;
    // Numbers out of range stop at the nearest end instead of throwing.
    time.milliseconds_ = std::clamp(milliseconds, -longest, longest);
    return time;
}

DateTime DateTime::Now() { return UtcNow().ToLocal(); }
DateTime DateTime::UtcNow() { return FromMilliseconds(Clock::WallTime()); }
// Takes the stored number for UTC without a check, so a second call would shift the time twice.
DateTime DateTime::ToLocal() const { return AddMilliseconds(OffsetAt(milliseconds_)); }

DateTime DateTime::ToUtc() const {
    // The offset belongs to the moment that is looked for, so the first guess is corrected once.
    const std::int64_t guess = milliseconds_ - OffsetAt(milliseconds_);
    // Say the clock goes from +1 to +2 hours at 01:00 UTC. For 01:30 local time the first guess
    // uses +2 and lands on 23:30 the day before; the offset there is +1, which gives the right
    // 00:30 UTC.
    return AddMilliseconds(-OffsetAt(guess));
}

int DateTime::Year() const { return int(CalendarOf(milliseconds_).year()); }
int DateTime::Month() const { return int(unsigned(CalendarOf(milliseconds_).month())); }
int DateTime::Day() const { return int(unsigned(CalendarOf(milliseconds_).day())); }
int DateTime::DayOfYear() const {
    // Days since 1 January, plus one, so that 1 January itself is day 1.
    const auto newYear = sys_days(CalendarOf(milliseconds_).year() / January / 1);
    return int((DayOf(milliseconds_) - newYear).count()) + 1;
}
int DateTime::DayOfWeek() const { return int(weekday(DayOf(milliseconds_)).c_encoding()); }
int DateTime::Hour() const { return int(TimeOfDay(milliseconds_) / 3600000); }
int DateTime::Minute() const { return int(TimeOfDay(milliseconds_) / 60000 % 60); }
int DateTime::Second() const { return int(TimeOfDay(milliseconds_) / 1000 % 60); }
int DateTime::Millisecond() const { return int(TimeOfDay(milliseconds_) % 1000); }
DateTime DateTime::Date() const { return AddMilliseconds(-TimeOfDay(milliseconds_)); }
// Each day counts as 24 hours, so a local time keeps its hour across a clock change. The product
// is 64 bits wide and holds any int of days.
DateTime DateTime::AddDays(int days) const { return AddMilliseconds(days * dayLength); }
DateTime DateTime::AddMilliseconds(std::int64_t milliseconds) const {
    // Twice the span is enough to get from one end to the other, and small enough for the sum to
    // fit.
    return FromMilliseconds(milliseconds_ + std::clamp(milliseconds, -2 * longest, 2 * longest));
}

std::string DateTime::Text(std::string_view pattern) const {
    static const std::map<char, int (DateTime::*)() const> parts = {
        {'y', &DateTime::Year},       {'M', &DateTime::Month},  {'d', &DateTime::Day},
        {'H', &DateTime::Hour},       {'m', &DateTime::Minute}, {'s', &DateTime::Second},
        {'f', &DateTime::Millisecond}};
    std::string text;
    while (!pattern.empty()) {
        // The length of the run of equal characters at the front; min covers the last run, where
        // the search finds nothing.
        const std::size_t digits = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        const auto part = parts.find(pattern[0]);
        // With March 2024, "yyyy-MM" gives "2024", the copied "-" and "03". The width only pads:
        // "yy" still gives "2024". These letters can't be escaped, so a word in the pattern would
        // have its d or s replaced too.
        if (part == parts.end())
            text += pattern.substr(0, digits);
        else
            text += fmt::format("{:0{}}", (this->*part->second)(), digits);
        pattern.remove_prefix(digits);
    }
    return text;
}
