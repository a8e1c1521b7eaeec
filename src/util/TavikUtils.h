#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/system/Log.h"
#include "util/DateTime.h"

class Animator;
class RandomSource;

// Log lines with a tag, errors that the makers should hear of, and what is left of a time by the server's
// clock.
class TavikUtils {
public:
    static void Log(const std::string& msg, const std::string& tag, LogLevel logLevel = LogLevel::Info);
    // Logs it, and reports it to the analytics server.
    static void LogError(const std::exception& error, const std::string& msg);
    static bool isPadSize();

    // Unix time by the device's clock or by the server's.
    static std::int64_t CurrentTimeMillis(bool local);
    static std::int64_t GetTimeStamp(bool local) { return CurrentTimeMillis(local); }
    static std::int64_t ServerTimeSecond(bool local) { return CurrentTimeMillis(local) / 1000; }
};
