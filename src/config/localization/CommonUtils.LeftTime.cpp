/*
 * Turns a span in milliseconds into a short text, in three ways that change units at different
 * limits. Divisions cut off what is left over, and remainders give the smaller units. What carries
 * unit letters goes through TimeUtils::InOwnUnits, while plain digits with colons are returned as
 * they are.
 */
#include <fmt/format.h>

#include <algorithm>

#include "util/CommonUtils.h"
#include "util/TimeUtils.h"

namespace {

constexpr std::int64_t second = 1000;
constexpr std::int64_t minute = 60 * second;
constexpr std::int64_t hour = 60 * minute;
constexpr std::int64_t day = 24 * hour;

std::string HoursAndMinutes(std::int64_t time) {
    return TimeUtils::InOwnUnits(fmt::format("{:02}h{:02}m", time / hour, time / minute % 60));
}

}  // namespace

// The limits lie a second late on purpose: a countdown that begins at a full day shows 24 hours.
std::string CommonUtils::ConvertMSDiff2Time(std::int64_t diff) {
    // A day that has begun counts as a whole one: 25 hours give 90000000 / 86400000 + 1, so "2D".
    if (diff > day + second - 1) return TimeUtils::InOwnUnits(fmt::format("{}D", diff / day + 1));
    // Exactly one hour still falls through to the last line and reads "60:00".
    if (diff > hour + second - 1) return HoursAndMinutes(diff);
    return fmt::format("{:02}:{:02}", diff / minute, diff / second % 60);
}

std::string CommonUtils::GetLeftTimeString(std::int64_t milliseconds) {
    if (milliseconds <= 0) return "--:--";
    if (milliseconds >= day) return TimeUtils::InOwnUnits(fmt::format("{:02}d", milliseconds / day));
    if (milliseconds >= hour) return HoursAndMinutes(milliseconds);
    return fmt::format("{:02}:{:02}", milliseconds / minute, milliseconds / second % 60);
}

std::string CommonUtils::FormatLongToTimeStr(std::int64_t milliseconds, bool usingFullFormat) {
    const std::int64_t time = std::max<std::int64_t>(milliseconds, 0);
    const std::int64_t days = time / day, hours = time / hour % 24, minutes = time / minute % 60;
    if (days == 0) return fmt::format("{:02}:{:02}:{:02}", hours, minutes, time / second % 60);
    const std::string wholeDays = fmt::format("{}d", days);
    if (usingFullFormat)
        return TimeUtils::InOwnUnits(wholeDays) + fmt::format(" {:02}:{:02}", hours, minutes);
    // Minutes are dropped here, but half an hour or more after whole days becomes "1h": 2 days and
    // 40 minutes read "2d 1h", 2 days and 10 minutes "2d".
    const std::int64_t shownHours = hours == 0 && minutes >= 30 ? 1 : hours;
    return TimeUtils::InOwnUnits(shownHours == 0 ? wholeDays : fmt::format("{} {}h", wholeDays, shownHours));
}
