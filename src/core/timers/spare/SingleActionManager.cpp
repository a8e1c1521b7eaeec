/*
 * Runs an action unless its key is frozen, then freezes the key; expired entries are dropped at
 * each check, so a key still in the map is frozen.
 */
#include "core/timers/spare/SingleActionManager.h"

#include "engine/time/Clock.h"
#include "util/DebugUtil.h"

bool SingleActionManager::IsFrozen(const std::string& key) {
    const std::lock_guard lock(lock_);
    std::erase_if(timeRecord_, [](const auto& frozen) { return frozen.second <= Clock::RealTime(); });
    return timeRecord_.contains(key);
}

void SingleActionManager::ExecuteOnceInFreezeTime(const std::string& key, int milliseconds,
                                                  const std::function<void()>& action) {
    if (!action || key.empty()) return;
    if (IsFrozen(key)) return DebugUtil::Log("SingleActionManager: Task is frozen: key {0}", key);
    action();
    if (milliseconds <= 0) return;
    // Recorded only after the action, so one that throws leaves its key free.
    const std::lock_guard lock(lock_);
    timeRecord_[key] = Clock::RealTime() + milliseconds / 1000.0;
}
