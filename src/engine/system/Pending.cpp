/*
 * Logs each operation once; the lock is released before that, so a log handler may itself call
 * Pending.
 */
#include "engine/system/Pending.h"

#include <mutex>
#include <set>
#include <string>

#include "engine/system/Log.h"

void Pending(std::string_view operation) {
    static std::mutex mutex;
    static std::set<std::string, std::less<>> named;
    {
        std::lock_guard lock(mutex);
        if (!named.emplace(operation).second) return;
    }
    Log::Info("not built yet: " + std::string(operation));
}
