/*
 * Debounces and throttles actions by key. A debounced one waits in a map until a single detached
 * thread finds it due, takes it out and runs it, there or on the thread of its invoker; a
 * throttled one runs within the call if its key is free. Stopping raises a counter, waits for a
 * running action unless that needs the caller's thread, and empties the map. The thread itself
 * goes on, so later requests still work.
 */
#include "core/timers/spare/DelayAction.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/objects/Callback.h"

namespace {

using Time = std::chrono::steady_clock;

// The actions that wait, and the thread that runs each when its time has come.
class Timers {
public:
    void Debounce(const std::string& key, std::chrono::milliseconds quiet,
                  std::shared_ptr<ThreadInvoker> invoker, std::function<void()> action) {
        const std::lock_guard lock(lock_);
        Waiting first{quiet, {}, std::move(invoker), std::move(action)};
        // The first request under a key keeps its quiet time, invoker and action; a repeat only
        // moves the due time: with 300 ms, calls at 0 and 200 lead to one run at 500.
        auto& waiting = waiting_.try_emplace(key, std::move(first)).first->second;
        waiting.due = Time::now() + waiting.quiet;
        if (!std::exchange(hasThread_, true)) std::thread([this] { Run(); }).detach();
        // Run and Stop wait on the same condition variable, so waking just one could wake the
        // wrong one.
        changed_.notify_all();
    }

    // An action that waits for the caller's own thread can't be waited for in return. It does nothing once
    // its turn comes there.
    void Stop() {
        std::unique_lock lock(lock_);
        ++stops_;
        // Waiting releases the lock, which the running action needs for HasStoppedSince.
        changed_.wait(lock, [this] { return !running_ || NeedsThisThread(*running_); });
        waiting_.clear();
    }

private:
    struct Waiting {
        std::chrono::milliseconds quiet;
        Time::time_point due;
        std::shared_ptr<ThreadInvoker> invoker;
        std::function<void()> action;
    };

    bool NeedsThisThread(const Waiting& running) const {
        // InvokeRequired is false on the invoker's own thread, the one that the action needs.
        return std::this_thread::get_id() == own_ || (running.invoker && !running.invoker->InvokeRequired());
    }

    void Run() {
        std::unique_lock lock(lock_);
        own_ = std::this_thread::get_id();
        while (true) {
            const auto next =
                std::ranges::min_element(waiting_, {}, [](const auto& w) { return w.second.due; });
            if (next == waiting_.end()) {
                changed_.wait(lock);
            } else if (const auto due = next->second.due; Time::now() < due) {
                changed_.wait_until(lock, due);
            } else {
                const Waiting now = std::move(next->second);
                waiting_.erase(next);
                // Points to a local of this loop, so it is set back to null under the lock before
                // that local goes.
                running_ = &now;
                // Read under the same lock as the removal: if it is 3 here and Stop makes it 4
                // before the action begins, the action is skipped.
                const int stops = stops_;
                lock.unlock();
                RunGuarded(now, stops);
                lock.lock();
                running_ = nullptr;
                changed_.notify_all();
            }
        }
    }

    void RunGuarded(const Waiting& now, int stops) {
        try {
            const auto unlessStopped = [&] {
                if (!HasStoppedSince(stops)) now.action();
            };
            DelayAction::InvokeAction(unlessStopped, now.invoker.get());
        } catch (...) {
            LogCaught("a delayed action");
        }
    }

    bool HasStoppedSince(int stops) {
        const std::lock_guard lock(lock_);
        return stops_ != stops;
    }

    std::mutex lock_;  // Never held while an action runs.
    std::condition_variable changed_;
    std::map<std::string, Waiting> waiting_;
    const Waiting* running_ = nullptr;
    int stops_ = 0;
    bool hasThread_ = false;
    std::thread::id own_;
};

// Never destroyed, since their thread lives as long as the program. But when that ends, no action may come
// and find half of it gone.
Timers& All() {
    static Timers& timers = *new Timers;
    // Constructed on the first use of the timers, so its destructor calls Stop at exit only if
    // there were any.
    static struct Ending {
        ~Ending() { timers.Stop(); }
    } ending;
    return timers;
}

// Whether the key is free; from now on it is taken for this time.
bool Take(const std::string& key, std::chrono::milliseconds time) {
    static std::mutex lock;
    static std::map<std::string, Time::time_point> taken;
    const std::lock_guard guard(lock);
    const auto now = Time::now();
    std::erase_if(taken, [&](const auto& known) { return known.second <= now; });
    // A taken key keeps its old end, so refused calls don't prolong it: with 1000 ms from 0, one
    // at 400 is refused and one at 1000 runs.
    return taken.emplace(key, now + time).second;
}

}  // namespace

void DelayAction::Debounce(const std::string& key, int milliseconds, std::function<void()> action) {
    Debounce(key, milliseconds, nullptr, std::move(action));
}

void DelayAction::Debounce(const std::string& key, int milliseconds, std::shared_ptr<ThreadInvoker> invoker,
                           std::function<void()> action) {
    All().Debounce(key, std::chrono::milliseconds(milliseconds), std::move(invoker), std::move(action));
}

void DelayAction::Throttle(const std::string& key, int milliseconds, const std::function<void()>& action) {
    Throttle(key, milliseconds, nullptr, action);
}

void DelayAction::Throttle(const std::string& key, int milliseconds, ThreadInvoker* invoker,
                           const std::function<void()>& action) {
    if (Take(key, std::chrono::milliseconds(milliseconds))) InvokeAction(action, invoker);
}

void DelayAction::InvokeAction(const std::function<void()>& action, ThreadInvoker* invoker) {
    if (invoker && invoker->InvokeRequired())
        invoker->Invoke(action);
    else
        action();
}

void DelayAction::StopAll() { All().Stop(); }
