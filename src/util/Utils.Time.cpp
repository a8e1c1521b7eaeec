#include <fmt/format.h>

#include <cmath>

#include "engine/time/Clock.h"
#include "util/TimeUtils.h"

namespace {

bool Has(const std::string& pattern, std::string_view form) { return pattern.find(form) != pattern.npos; }

void Replace(std::string& pattern, const std::string& form, const std::string& digits) {
    for (std::size_t at = 0; (at = pattern.find(form, at)) != pattern.npos; at += digits.size())
        pattern.replace(at, form.size(), digits);
}

// Puts the number in the place of "%dd", at least two digits long, or else of "%d". False without either.
bool Fill(std::string& pattern, char unit, std::int64_t number) {
    const std::string shortForm{'%', unit}, longForm = shortForm + unit;
    if (!Has(pattern, shortForm)) return false;
    if (Has(pattern, longForm))
        Replace(pattern, longForm, fmt::format("{:02}", number));
    else
        Replace(pattern, shortForm, std::to_string(number));
    return true;
}

}  // namespace

std::int64_t Utils::TotalMilliseconds() { return Clock::WallTime(); }

std::int64_t Utils::GetTimeStamp(const DateTime& date) {
    return date.Milliseconds() - DateTime::FromMilliseconds(0).ToLocal().Milliseconds();
}

std::int64_t Utils::GetDayInterval(std::int64_t seconds1, std::int64_t seconds2) {
    return std::abs(GetDayBySeconds(seconds1) - GetDayBySeconds(seconds2));
}

std::string Utils::GetTimeString(std::string pattern, std::int64_t seconds) {
    // First, for "%ms" begins as minutes do. Seconds of their own leave nothing for it.
    Replace(pattern, "%ms", std::to_string(Has(pattern, "%s") ? 0 : seconds * 1000));
    std::int64_t hours = seconds / 3600, minutes = seconds / 60, rest = seconds;
    if (Fill(pattern, 'd', seconds / 86400)) hours %= 24;
    if (Fill(pattern, 'h', hours)) minutes %= 60;
    if (Fill(pattern, 'm', minutes)) rest %= 60;
    Fill(pattern, 's', rest);
    return pattern;
}
