#pragma once

#include <fmt/core.h>

#include <string_view>

#include "engine/system/Log.h"

// What the game's code reports of itself, with "{0}" for its arguments. A text without arguments is written
// as it is, braces included, and placeholders that don't match never raise anything. Lines go to the engine's
// log, which writes errors and keeps silent about the rest.
class DebugUtil {
public:
    inline static bool LogEnable = true;  // A switch for developers; it changes no line.

    template <class... A>
    static void Log(std::string_view format, const A&... arguments) {
        Write(LogLevel::Info, format, arguments...);
    }
    template <class... A>
    static void LogWarning(std::string_view format, const A&... arguments) {
        Write(LogLevel::Warning, format, arguments...);
    }
    template <class... A>
    static void LogError(std::string_view format, const A&... arguments) {
        Write(LogLevel::Error, format, arguments...);
    }

    // ---- Spare: the game does without these ----

    // A whole line of a log file: the local time, and the filled text.
    template <class... A>
    static std::string GetLogString(std::string_view format, const A&... arguments) {
        return TimeOfDay() + " " + Fill(format, fmt::make_format_args(arguments...));
    }

private:
    template <class... A>
    static void Write(LogLevel level, std::string_view format, const A&... arguments) {
        if constexpr (sizeof...(A) == 0)
            ::Log::Write(level, format);
        else
            ::Log::Write(level, Fill(format, fmt::make_format_args(arguments...)));
    }
    static std::string Fill(std::string_view format, fmt::format_args arguments);

    // ---- Spare: the game does without these ----

    static std::string TimeOfDay();
};
