/*
 * Passes each line to one replaceable handler, with the lock held for the whole call, so lines
 * from several threads come one after another.
 */
#include "engine/system/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace Log {

namespace {

// Recursive, because a handler may call what logs.
std::recursive_mutex mutex;
Handler current;

}  // namespace

void Info(std::string_view line) { Write(LogLevel::Info, line); }
void Warning(std::string_view line) { Write(LogLevel::Warning, line); }
void Error(std::string_view line) { Write(LogLevel::Error, line); }

void Write(LogLevel level, std::string_view line) {
    std::lock_guard lock(mutex);
    const std::string text(line);
    // The copy keeps the running handler alive when it replaces itself through SetHandler.
    if (const Handler handler = current)
        handler(level, text);
    else if (level == LogLevel::Error)
        std::fprintf(stderr, "%s\n", text.c_str());
}

Handler SetHandler(Handler handler) {
    std::lock_guard lock(mutex);
    return std::exchange(current, std::move(handler));
}

}  // namespace Log
