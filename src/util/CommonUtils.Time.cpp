#include <fmt/format.h>

#include <algorithm>

#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"
#include "util/Utils.h"

namespace {

constexpr std::int64_t second = 1000;
constexpr std::int64_t minute = 60 * second;
constexpr std::int64_t hour = 60 * minute;
constexpr std::int64_t day = 24 * hour;

DateTime ClockOfNextDay(const DateTime& time, int clock) {
    const DateTime next = time.AddDays(1);
    return {next.Year(), next.Month(), next.Day(), clock};
}

std::string HoursAndMinutes(std::int64_t time) {
    return TimeUtils::InOwnUnits(fmt::format("{:02}h{:02}m", time / hour, time / minute % 60));
}

}  // namespace

std::int64_t CommonUtils::GetCurTime() { return DateTime::Now().Milliseconds(); }
std::int64_t CommonUtils::GetUTCTime() { return DateTime::UtcNow().Milliseconds(); }

std::int64_t CommonUtils::GetTimeStamp() { return Utils::GetTimeStamp(); }

DateTime CommonUtils::ConvertFromUnixTimestamp(std::int64_t milliseconds) {
    return DateTime::FromMilliseconds(milliseconds);
}

DateTime CommonUtils::GetTodayZero() { return DateTime::Now().Date(); }

int CommonUtils::GetDayCountsFromInstallInLocal() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    if (!saved || saved->LocalFirstRunTimeStamp == 0) return 0;
    const DateTime firstDay = ConvertFromUnixTimestamp(saved->LocalFirstRunTimeStamp).ToLocal().Date();
    return int((GetTodayZero().Milliseconds() - firstDay.Milliseconds()) / day);
}

bool CommonUtils::IsToday(std::int64_t timestamp) {
    return DateTime::FromMilliseconds(timestamp).Date() == GetTodayZero();
}

bool CommonUtils::IsTimeOverNextClock(std::int64_t timestamp, int next_clock) {
    return timestamp > GetCurTime() || TimeDiffToNextClock(timestamp, next_clock) <= 0;
}

std::int64_t CommonUtils::TimeOnNextClock(const DateTime& time, int next_clock) {
    return ClockOfNextDay(time, next_clock).Milliseconds();
}

std::int64_t CommonUtils::TimeDiffToNextClock(std::int64_t timestamp, int next_clock) {
    return TimeOnNextClock(ConvertFromUnixTimestamp(timestamp), next_clock) - GetCurTime();
}

// The limits lie a second late on purpose: a countdown that begins at a full day shows 24 hours.
std::string CommonUtils::ConvertMSDiff2Time(std::int64_t diff) {
    if (diff > day + second - 1) return TimeUtils::InOwnUnits(fmt::format("{}D", diff / day + 1));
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
    const std::int64_t shownHours = hours == 0 && minutes >= 30 ? 1 : hours;
    return TimeUtils::InOwnUnits(shownHours == 0 ? wholeDays : fmt::format("{} {}h", wholeDays, shownHours));
}
