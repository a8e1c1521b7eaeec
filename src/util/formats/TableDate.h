#pragma once

#include <compare>
#include <string>

#include "util/DateTime.h"

// A date as tables write it, by the player's own clock: "2026-12-1", with or without "18:30" or "18:30:00"
// behind it. One without a year, "12-1", returns every year.
struct TableDate {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;

    // Throws std::invalid_argument for what is no date.
    static TableDate Read(const std::string& text);
    static TableDate Of(const DateTime& time) {
        return {time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(), time.Second()};
    }
    std::string Text() const;
    DateTime Moment() const { return DateTime(year, month, day, hour, minute, second); }
    auto operator<=>(const TableDate&) const = default;
};

// Gives the two ends of a season that returns every year the years in which it runs, or comes next. An end
// before the start lies in the next year. What has its years already stays as it is. "easter-14" is a
// fortnight before the feast.
void FillYears(std::string& start, std::string& end, const TableDate& now);
