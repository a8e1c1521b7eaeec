/*
 * Turns seconds and milliseconds into texts for the player. Spans with units are first written in
 * an English short form, and InOwnUnits swaps that for a text of the current language: the letters
 * of the short form choose the key, and its digits become the values.
 */
#include "util/TimeUtils.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <utility>
#include <vector>

#include "config/localization/LocalizationManager.h"

// "2d05h" gives the units "dh" and the numbers "2" and "05", so the text of UI_common_time_dh is
// filled with these two in their order. English needs no lookup and comes back as it is.
std::string TimeUtils::InOwnUnits(const std::string& english) {
    const auto& texts = LocalizationManager::Instance();
    if (texts.GetCurrentLocale() == "en") return english;
    std::string units;
    std::vector<std::string> numbers;
    bool isNumber = false;
    for (const char sign : english) {
        const bool wasNumber = std::exchange(isNumber, std::isdigit(sign) != 0);
        // A digit after another sign opens a new number; the digits that follow are added to it.
        if (isNumber && !wasNumber) numbers.emplace_back();
        if (isNumber) numbers.back() += sign;
        if (std::isalpha(sign)) units += char(std::tolower(sign));
    }
    return texts.GetLocalizedStringWithFormats("UI_common_time_" + units, numbers);
}

std::string TimeUtils::DateAndTime(std::int64_t milliseconds) {
    const std::string pattern =
        LocalizationManager::Instance().GetLocalizedString("&key.UI_common_date_and_time");
    return GetDateTime(milliseconds).ToLocal().Text(pattern);
}

std::string TimeUtils::GetTimeString(std::int64_t second, bool shortStr) {
    const auto text = [shortStr](std::int64_t first, char unit, std::int64_t rest, char smallerUnit) {
        const std::string larger = fmt::format("{}{}", first, unit);
        return InOwnUnits(shortStr ? larger : larger + fmt::format("{:02}{}", rest, smallerUnit));
    };
    // 90000 seconds are 1 day and 25 % 24 = 1 hour: "1d01h", or "1d" when short.
    if (second >= 86400) return text(second / 86400, 'd', second / 3600 % 24, 'h');
    if (second >= 3600) return text(second / 3600, 'h', second / 60 % 60, 'm');
    return text(second / 60, 'm', second % 60, 's');
}

std::string TimeSpanExtensions::GetTimeStringByHourMinSec(std::int64_t seconds) {
    return Utils::GetTimeString("%hh:%mm:%ss", std::max<std::int64_t>(seconds, 0));
}

std::string TimeSpanExtensions::GetCountdownString(std::int64_t seconds) {
    const std::int64_t left = std::max<std::int64_t>(seconds, 0), minutes = left / 60;
    // 5400 seconds give "01h30m". Exactly 3600 still count as minutes, "60:00", and anything below
    // zero shows "00:00".
    return left > 3600 ? TimeUtils::InOwnUnits(fmt::format("{:02}h{:02}m", minutes / 60, minutes % 60))
                       : fmt::format("{:02}:{:02}", minutes, left % 60);
}

// ---- Spare: the game does without these ----

std::string Utils::GetDateString() { return TimeUtils::DateAndTime(TotalMilliseconds()); }
