#include "engine/objects/Callback.h"

#include <fmt/format.h>

#include "engine/system/Log.h"

void LogCaught(const char* where) {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{} failed: {}", where, error.what()));
    } catch (...) {
        Log::Error(fmt::format("{} failed", where));
    }
}
