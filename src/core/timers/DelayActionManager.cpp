#include "core/timers/DelayActionManager.h"

#include <algorithm>

#include "engine/time/Clock.h"

namespace {

REGISTER_COMPONENT(DelayActionManager);

}  // namespace

void DelayActionManager::DebounceInMainThread(const std::string& key, int milliseconds,
                                              std::function<void()> action) {
    if (!action || key.empty()) return;
    if (milliseconds < 1) return action();
    const std::lock_guard lock(lock_);
    std::erase_if(requests_, [&](const Request& request) { return request.key == key; });
    requests_.push_back({key, Clock::RealTime() + milliseconds / 1000.0, std::move(action)});
}

// A request is taken out before it runs: a failing one is not tried for ever, and one that asks for itself
// again is not lost.
std::function<void()> DelayActionManager::TakeDue() {
    const std::lock_guard lock(lock_);
    const auto isDue = [](const Request& request) { return request.due <= Clock::RealTime(); };
    const auto due = std::ranges::find_if(requests_, isDue);
    if (due == requests_.end()) return {};
    auto action = std::move(due->action);
    requests_.erase(due);
    return action;
}

void DelayActionManager::Frame() {
    while (const auto action = TakeDue()) {
        try {
            action();
        } catch (...) {
            LogCaught("a delayed action");
        }
    }
}
