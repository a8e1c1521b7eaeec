#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "engine/system/Log.h"
#include "util/DateTime.h"

class Animator;
class RandomSource;

// Log lines with a tag, and errors that the makers should hear of.
class TavikUtils {
public:
    // With `releaseLog` it is an error line, whatever its level, which nobody overlooks.
    static void Log(const std::string& msg, const std::string& tag, LogLevel logLevel = LogLevel::Info,
                    bool releaseLog = false);
    // Logs it, and reports it to the analytics server.
    static void LogError(const std::exception& error, const std::string& msg);

    // ---- Spare: the game does without these ----

    static bool isPadSize();

    // Unix time by the device's clock or by the server's.
    static std::int64_t CurrentTimeMillis(bool local);
    static std::int64_t GetTimeStamp(bool local) { return CurrentTimeMillis(local); }
    static std::int64_t ServerTimeSecond(bool local) { return CurrentTimeMillis(local) / 1000; }
    // Between dates in UTC and Unix times.
    static std::int64_t DateTime2Seconds(const DateTime& time);  // Rounded to the nearest one.
    static std::int64_t DateTime2MilliSeconds(const DateTime& time) { return time.Milliseconds(); }
    static DateTime Second2Datetime(std::int64_t utc) { return DateTime::FromMilliseconds(utc * 1000); }
    static DateTime Millisecond2Datetime(std::int64_t utc) { return DateTime::FromMilliseconds(utc); }

    // What is left until this Unix second: "05:00", "01:01:01", "1d 01h"; at the end the text given.
    static std::string CountDown(std::int64_t endSeconds, bool& isCountEnd, const std::string& finishStr,
                                 bool local);
    // The same until a date in UTC, by the server's clock; "00:00" at the end.
    static std::string CountDown(const DateTime& endTime, bool& isCountEnd) {
        return CountDown(DateTime2Seconds(endTime), isCountEnd, "00:00", false);
    }
    static std::string displayTimeStr(std::int64_t second);
    // Whether two Unix times in milliseconds fall on one day, here or by UTC.
    static bool IsSameDayWithToday(std::int64_t milliseconds);
    static bool IsSameDay(std::int64_t day1, std::int64_t day2);

    // One of start, start + step and so on below end, or end itself.
    static int RandomCountByStep(int start, int end, int randomSteps, RandomSource& random);
    // The place of a weight, each as likely as it says.
    static int RandomNumberByWeight(const std::vector<int>& randomWeights, RandomSource& random);
    // Reads them from texts first; throws std::invalid_argument for what is no number.
    static int RandomIndexByWeight(const std::vector<std::string>& randomWeights, RandomSource& random);
    static std::string FirstCharToUpper(const std::string& str);

    // How long a state of an animator lasts; half a second for an unknown one.
    static float GetAnimTime(const Animator* animator, const std::string& clipName);
    // Plays it, and calls back when it has ended.
    static void PlayAnim(Animator& animator, const std::string& animname, std::function<void()> finishEvent);
};
