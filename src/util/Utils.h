#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <system_error>
#include <utility>
#include <vector>

#include "engine/objects/Callback.h"
#include "util/DateTime.h"

class RandomSource;
class SceneObject;

// Small services that the game's features share with its way to the server: clocks, the player's number as he
// sees it, values that are stored enciphered. Unix times count from 1970, UTC.
class Utils {
public:
    // ---- Utils.Time.cpp ----

    static std::int64_t TotalMilliseconds();  // Unix time.
    // Milliseconds of local time since the epoch as this zone began it: now, or at a date of this device.
    static std::int64_t GetTimeStamp() { return GetTimeStamp(DateTime::Now()); }
    static std::int64_t GetTimeStamp(const DateTime& date);

    // Days begin at midnight, UTC.
    static std::int64_t GetDayBySeconds(std::int64_t seconds) { return seconds / 86400; }
    static std::int64_t GetDayInterval(std::int64_t seconds1, std::int64_t seconds2);
    static bool IsSameDay(std::int64_t seconds1, std::int64_t seconds2) {
        return GetDayInterval(seconds1, seconds2) == 0;
    }
    // A length of time by a pattern such as "%hh:%mm:%ss"; "%h" is without a leading zero, and "%ms"
    // are milliseconds. A unit whose larger one is missing holds it all: "%mm:%ss" shows 62:05.
    static std::string GetTimeString(std::string pattern, std::int64_t seconds);

    // ---- Utils.cpp ----

    // The player's number as he tells it to the support.
    static std::string PlayerIdToString(std::uint64_t playerId);

    // Keeps a text among the preferences, enciphered. An empty one is refused with std::invalid_argument.
    static void SaveToLocal(std::string_view key, std::string_view data);
    // Reads it back; the default when there is none. A damaged one throws.
    static std::string ReadFromLocal(std::string_view key, std::string_view defaultData);

    // Names and values behind the "?" of an address, as they are written there. A name may come twice.
    static std::vector<std::pair<std::string, std::string>> ParseQueryString(std::string_view text);
    static bool IsDiskFull(std::error_code error);
    // The numbers from begin to end, both included, shuffled.
    static std::vector<int> GetRandomList(int begin, int end, RandomSource& random);
    // Asks for the device's advertising identifier. A desktop has none, and says so in the next frame.
    using AdvertisingIdAnswer =
        Callback<const std::string& /*id*/, bool /*success*/, const std::string& /*error*/>;
    static void GetADIDByPlatformAsync(AdvertisingIdAnswer answer);

    // ---- Spare: the game does without these ----

    static std::int64_t TotalSeconds();  // Unix time, rounded to the nearest second.
    static std::int64_t GetTimeStampSeconds() { return GetTimeStamp() / 1000; }
    static DateTime Now() { return DateTime::UtcNow(); }
    static DateTime ParseTime(std::int64_t seconds) { return DateTime::FromMilliseconds(seconds * 1000); }
    static DateTime ParseTimeMilliSecond(std::int64_t time) { return DateTime::FromMilliseconds(time); }
    static DateTime ParseTimeFromNow(std::int64_t seconds) { return Now().AddMilliseconds(seconds * 1000); }
    // Seconds since a date in UTC, or until it; the last one until a Unix time.
    static double PastTime(const DateTime& date) { return -Countdown(date); }
    static double Countdown(const DateTime& date);
    static double Countdown(std::int64_t seconds) { return Countdown(ParseTime(seconds)); }
    static std::int64_t GetTomorrowTimestamp();  // The next midnight, UTC, in seconds.
    static std::string GetDateString();          // Date and time now, as the player's language writes them.
    // A Unix time in milliseconds as the player's clock tells it, by a pattern such as "yyyy-MM-dd HH:mm:ss".
    static std::string GetTimeStampDateString(std::int64_t milliseconds, std::string_view pattern);

    // The player's number from what he has told; throws std::invalid_argument for anything else.
    static std::uint64_t StringToPlayerId(std::string_view text);
    // Turns an object to the nearest quarter.
    static void AmendBuildingRotation(SceneObject& object);
    // Reads a text from the web, or from a file by its path in the player's folder, and answers in a later
    // frame.
    using TextAnswer = std::function<void(bool ok, const std::string& text)>;
    static void WWWLoadText(const std::string& address, TextAnswer answer);

    // The place of a weight, each as likely as it says; the first one when all are 0.
    static int RandomByWeight(const std::vector<int>& weights, RandomSource& random);
    // An id by its weight; the last one when all weigh nothing, and 0 when there is none.
    static int RandomByWeight(const std::map<int, int>& weights, RandomSource& random);

    static std::string FormatNumber(std::int64_t number);  // "1,234,567"
    template <std::floating_point Number>
    static std::string FormatNumber(Number number) {
        return FormatNumber(std::int64_t(std::llround(number)));
    }
    static std::string FormatMoney(float amount);       // "$1,234.50", as this device writes its currency.
    static std::string FormatSize(std::int64_t bytes);  // "2.0K", "1.5M"
    static std::string GetLevelDisplay(int levelId) { return std::to_string(levelId % 100); }
    // The text without signs that can't be seen.
    static std::string Validate(std::string_view text);
    // The text without whatever fits a regular expression; throws std::invalid_argument for a faulty one.
    static std::string RemoveEmoji(const std::string& text, const std::string& pattern);
    static std::string ValidateEx(const std::string& text);  // The text without emoji.
    static std::string GetMD5Hash(std::string_view text);    // 32 hexadecimal digits, in capital letters.
    // JSON with a line for each value, for people to read. Throws for what is no JSON.
    static std::string ConvertJsonString(std::string_view text);

private:
    // Players know their number by it, so it never changes.
    static constexpr std::uint64_t playerIdOffset = 11715540;
};
