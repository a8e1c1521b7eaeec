#include "core/timers/DelayAction.h"

#include <chrono>
#include <map>
#include <mutex>

using Time = std::chrono::steady_clock;

// Whether the key is free; from now on it is taken for this time.
static bool Take(const std::string& key, std::chrono::milliseconds time) {
    static std::mutex lock;
    static std::map<std::string, Time::time_point> taken;
    const std::lock_guard guard(lock);
    const auto now = Time::now();
    std::erase_if(taken, [&](const auto& known) { return known.second <= now; });
    return taken.emplace(key, now + time).second;
}

void DelayAction::Throttle(const std::string& key, int milliseconds, const std::function<void()>& action) {
    Throttle(key, milliseconds, nullptr, action);
}

void DelayAction::Throttle(const std::string& key, int milliseconds, ThreadInvoker* invoker,
                           const std::function<void()>& action) {
    if (Take(key, std::chrono::milliseconds(milliseconds))) InvokeAction(action, invoker);
}
