#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A calendar date and time of day, as the player's device counts them. All of the game's date texts and its
// three millisecond clocks stand on this, fed by the engine's wall clock. Whether it means local time or UTC
// is for its user to know.
class DateTime {
public:
    DateTime() = default;
    // Throws std::out_of_range for a day or hour that doesn't exist.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    // Milliseconds counted from 1970-01-01 00:00 on the same clock.
    static DateTime FromMilliseconds(std::int64_t milliseconds);
    std::int64_t Milliseconds() const { return milliseconds_; }

    static DateTime Now();  // The device's local time.
    static DateTime UtcNow();
    // Between UTC and the device's local time, by the zone's rules for that moment.
    DateTime ToLocal() const;
    DateTime ToUtc() const;

    int Year() const;
    int Month() const;      // 1 to 12.
    int Day() const;        // 1 to 31.
    int DayOfYear() const;  // 1 to 366.
    int DayOfWeek() const;  // 0 is Sunday.
    int Hour() const;
    int Minute() const;
    int Second() const;
    int Millisecond() const;
    DateTime Date() const;  // The same day at 00:00.
    DateTime AddDays(int days) const;
    DateTime AddMilliseconds(std::int64_t milliseconds) const;

    // Fills a pattern such as "yyyy-MM-dd HH:mm:ss.fff"; each group of letters says how many digits it has at
    // least.
    std::string Text(std::string_view pattern) const;

    auto operator<=>(const DateTime&) const = default;

private:
    std::int64_t milliseconds_ = 0;
};
