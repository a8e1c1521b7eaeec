#pragma once

#include <cstdint>
#include <string>

#include "util/DateTime.h"
#include "util/Utils.h"

// Dates and lengths of time, most of them as texts for windows.
class TimeUtils {
public:
    // Whether so many milliseconds have passed since a saved moment, by the clock that has written it. One
    // that lies in the future was written while the clock was wrong, and counts as long past: otherwise the
    // player would be locked out until then. For the next day there is CommonUtils::IsTimeOverNextClock.
    static bool HasPassed(std::int64_t since, std::int64_t milliseconds,
                          std::int64_t now = DateTime::Now().Milliseconds()) {
        return since > now || now - since >= milliseconds;
    }
    // Whether something that comes up by itself may do so now, so many seconds after the last time, which is
    // saved: then it does, and waits again.
    template <class Moment>
    static bool TakeTurn(Moment& last, int seconds, std::int64_t now = DateTime::Now().Milliseconds()) {
        if (!HasPassed(last, std::int64_t(seconds) * 1000, now)) return false;
        last = now;
        return true;
    }
    // Whether two moments of the same clock lie on the same day.
    static bool IsSameDay(std::int64_t one, std::int64_t other) {
        return GetDateTime(one).Date() == GetDateTime(other).Date();
    }

    // The UTC date of a Unix time in milliseconds.
    static DateTime GetDateTime(std::int64_t timeStamp) { return DateTime::FromMilliseconds(timeStamp); }

    // Lengths of time are put together as English writes them, "23h53m" or "2d". This says them in the
    // player's language: "23:53 Std.", "2 T."
    static std::string InOwnUnits(const std::string& english);

    // A Unix time in milliseconds by the player's clock, in the order that his language gives a date:
    // "24/12/2026, 18:30".
    static std::string DateAndTime(std::int64_t milliseconds);

    // How long a reward lasts: "1d01h", "1h00m", "59m59s"; in short only the larger unit.
    static std::string GetTimeString(std::int64_t second, bool shortStr);

    // ---- Spare: the game does without these ----

    // Local time since the epoch as this zone began it; in milliseconds and in seconds.
    static std::int64_t GetTimeStampMilliseconds() { return Utils::GetTimeStamp(); }
    static std::int64_t GetTimeStamp() { return Utils::GetTimeStamp() / 1000; }

    // A date in UTC, or a Unix time in milliseconds, by the player's clock: "2026-12-24  18:30:00".
    static std::string GetDateTimeString(const DateTime& dateTime) {
        return dateTime.ToLocal().Text("yyyy-MM-dd  HH:mm:ss");
    }
    static std::string GetDateByTimeStamp(std::int64_t timeStamp) {
        return GetDateTimeString(GetDateTime(timeStamp));
    }
};

// Lengths of time with all their units; what is negative counts as nothing.
class TimeSpanExtensions {
public:
    static std::string GetTimeStringByHourMinSec(std::int64_t seconds);  // "25:01:01"
    static std::string GetCountdownString(std::int64_t seconds);         // "25h01m", "60:00"

    // ---- Spare: the game does without these ----

    static std::string GetTimeStringBy_DHMS(std::int64_t seconds);  // "1D:01:01:01"
    static std::string GetDateTimeString(std::int64_t seconds) {    // "2024/1/31 09:05:00", UTC.
        return Utils::ParseTime(seconds).Text("y/M/d HH:mm:ss");
    }
};
