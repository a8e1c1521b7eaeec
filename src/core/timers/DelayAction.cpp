/*
 * Delays or thins out actions by key, with one set of timers for the whole program. A debounced
 * action waits in a map until its due time, when a background thread started on demand takes it
 * out and runs it; a throttled one runs within the call if its key is free. One lock guards both
 * maps. The variants with an invoker only wrap the action, so that it goes through InvokeAction.
 */
#include "core/timers/DelayAction.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include "engine/objects/Callback.h"

namespace {

using Time = std::chrono::steady_clock;

// The actions that wait, and the thread that runs each when its time has come.
class Timers {
public:
    ~Timers() { Stop(); }

    void Debounce(const std::string& key, std::chrono::milliseconds quiet, std::function<void()> action) {
        const std::lock_guard lock(lock_);
        if (hasEnded_) return;
        // A known key keeps its first action and quiet time, and only the due time moves: with 300
        // ms, calls at 0 and 200 run the first action at 500.
        auto& waiting = waiting_.try_emplace(key, Waiting{quiet, {}, std::move(action)}).first->second;
        waiting.due = Time::now() + waiting.quiet;
        if (!thread_.joinable()) thread_ = std::thread([this] { Run(); });
        changed_.notify_one();
    }

    // Whether the key is free; from now on it is taken for this time.
    bool Take(const std::string& key, std::chrono::milliseconds time) {
        const std::lock_guard lock(lock_);
        const auto now = Time::now();
        std::erase_if(taken_, [&](const auto& known) { return known.second <= now; });
        // A key that is still taken is left as it is, so a refused call doesn't extend the time:
        // taken at 0 for 1000 ms, refused at 400, free at 1000.
        return taken_.emplace(key, now + time).second;
    }

    void Stop() {
        {
            const std::lock_guard lock(lock_);
            hasEnded_ = true;
            changed_.notify_one();
        }
        if (thread_.joinable()) thread_.join();
        const std::lock_guard lock(lock_);
        waiting_.clear();
        // Lets a later Debounce start a fresh thread, as the joined one is no longer joinable.
        hasEnded_ = false;
    }

private:
    struct Waiting {
        std::chrono::milliseconds quiet;
        Time::time_point due;
        std::function<void()> action;
    };

    void Run() {
        std::unique_lock lock(lock_);
        while (!hasEnded_) {
            const auto next =
                std::ranges::min_element(waiting_, {}, [](const auto& w) { return w.second.due; });
            if (next == waiting_.end()) {
                // The waits need no condition of their own: the loop looks at the flag and the map
                // anew after every wake-up, and a new request may be due sooner.
                changed_.wait(lock);
            } else if (const auto due = next->second.due; Time::now() < due) {
                changed_.wait_until(lock, due);
            } else {
                const auto action = std::move(next->second.action);
                // Taken out before the lock is released, so that a request for the same key during
                // the run gets an entry of its own.
                waiting_.erase(next);
                lock.unlock();
                RunGuarded(action);
                lock.lock();
            }
        }
    }

    static void RunGuarded(const std::function<void()>& action) {
        try {
            action();
        } catch (...) {
            LogCaught("a delayed action");
        }
    }

    std::mutex lock_;  // Never held while an action runs.
    std::condition_variable changed_;
    std::map<std::string, Waiting> waiting_;
    std::map<std::string, Time::time_point> taken_;
    std::thread thread_;
    bool hasEnded_ = false;  // Only while Stop waits for the thread.
};

Timers& All() {
    static Timers timers;
    return timers;
}

}  // namespace

void DelayAction::Debounce(const std::string& key, int milliseconds, std::function<void()> action) {
    All().Debounce(key, std::chrono::milliseconds(milliseconds), std::move(action));
}

void DelayAction::Throttle(const std::string& key, int milliseconds, const std::function<void()>& action) {
    if (All().Take(key, std::chrono::milliseconds(milliseconds))) action();
}

void DelayAction::Debounce(const std::string& key, int milliseconds, std::shared_ptr<ThreadInvoker> invoker,
                           std::function<void()> action) {
    Debounce(key, milliseconds, [invoker = std::move(invoker), action = std::move(action)] {
        InvokeAction(action, invoker.get());
    });
}

void DelayAction::Throttle(const std::string& key, int milliseconds, ThreadInvoker* invoker,
                           const std::function<void()>& action) {
    Throttle(key, milliseconds, [&] { InvokeAction(action, invoker); });
}

void DelayAction::InvokeAction(const std::function<void()>& action, ThreadInvoker* invoker) {
    if (invoker && invoker->InvokeRequired())
        invoker->Invoke(action);
    else
        action();
}

void DelayAction::StopAll() { All().Stop(); }
