#pragma once

#include <functional>
#include <memory>
#include <string>

// Stands for a thread that others hand work to.
class ThreadInvoker {
public:
    virtual ~ThreadInvoker() = default;
    virtual bool InvokeRequired() const = 0;                       // Whether the caller is on another thread.
    virtual void Invoke(const std::function<void()>& action) = 0;  // Runs it there, and waits for its end.
};

// Keeps bursts of equal work apart, by a key, in real time and even while the game stands still. What waits
// runs on a thread of its own, so it may do no more than other threads may: dispatch an event, for instance.
// DelayActionManager does the same on the main thread.
class DelayAction {
public:
    // Runs the action once nobody has asked for the key for so long. Of a burst it is the first call's
    // action.
    static void Debounce(const std::string& key, int milliseconds, std::function<void()> action);
    // The same, with the action on the thread of an invoker.
    static void Debounce(const std::string& key, int milliseconds, std::shared_ptr<ThreadInvoker> invoker,
                         std::function<void()> action);
    // Runs the action there; without an invoker, or on its thread already, here.
    static void InvokeAction(const std::function<void()>& action, ThreadInvoker* invoker);
    // What still waits never runs, and what runs now has ended on return; unless it runs on the caller's own
    // thread, which would wait for itself.
    static void StopAll();

    // Runs the action at once, unless the key had one within this time.
    static void Throttle(const std::string& key, int milliseconds, const std::function<void()>& action);
    // The same, with the action on the thread of an invoker.
    static void Throttle(const std::string& key, int milliseconds, ThreadInvoker* invoker,
                         const std::function<void()>& action);
};
